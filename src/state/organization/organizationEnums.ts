/** Whether the user can join or has asked to join a suggested Zurava. */
export const JoinOrganizationStatus = {
  CAN_JOIN: 'CAN_JOIN',
  CAN_REQUEST: 'CAN_REQUEST',
  REQUESTED: 'REQUESTED',
  PENDING_INVITE: 'PENDING_INVITE',
} as const;
export type JoinOrganizationStatus = (typeof JoinOrganizationStatus)[keyof typeof JoinOrganizationStatus];

export const OrgSetUpType = {
  PERSONAL: 'Personal',
  WORK: 'Work',
  EDUCATION: 'Education',
} as const;
export type OrgSetUpType = (typeof OrgSetUpType)[keyof typeof OrgSetUpType];

/** Who can join a Zurava with an email address of its domain. */
export const DomainVisibilitySetting = {
  INVITE_ONLY: 'INVITE_ONLY',
  VISIBLE_AUTO_APPROVE: 'VISIBLE_AUTO_APPROVE',
  VISIBLE_NEED_APPROVE: 'VISIBLE_NEED_APPROVE',
} as const;
export type DomainVisibilitySetting = (typeof DomainVisibilitySetting)[keyof typeof DomainVisibilitySetting];

export const InvitationTokenStatus = {
  EXPIRED: 'invitation_expired',
  VALID: 'invitation_valid',
  INVALID: 'invitation_invalid',
  REMOVED: 'invitation_removed',
} as const;
export type InvitationTokenStatus = (typeof InvitationTokenStatus)[keyof typeof InvitationTokenStatus];

/** Plans of accounts and Zuravas. */
export const PLAN_TYPE = {
  FREE: 'FREE',
  PROFESSIONAL: 'PROFESSIONAL',
  PREMIUM: 'PREMIUM',
} as const;
export type PLAN_TYPE = (typeof PLAN_TYPE)[keyof typeof PLAN_TYPE];
