/*
 * Defines the choices, labels and tabs that the share screens offer. Permission options serve both
 * as lists to pick from and as the source of the labels by role, so a label needs changing in one
 * place only. A link setting is filled with defaults before use, and its permission then shapes
 * the text of the link options.
 */
import { DocumentLinkPermission, DocumentLinkType } from '@/state/document/documentEnums';
import type { ShareSetting } from '@/state/records';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';

export interface ShareOption<Value extends string = string> {
  label: string;
  value: Value;
  icon: IconNameValue;
  description?: string;
}

const { Spectator, Comment, Edit, Share } = DocumentLinkPermission;

/** Permissions that a link can grant. */
export const SHARE_PERMISSION: ShareOption<DocumentLinkPermission>[] = [
  { label: 'Can View', value: Spectator, icon: 'basic-eye-open' },
  { label: 'Can Comment', value: Comment, icon: 'basic-comment' },
  { label: 'Can Edit', value: Edit, icon: 'basic-edit-2' },
];

/** Links are restricted until the setting is changed. */
export const readLinkSetting = ({ linkType, permission }: ShareSetting = {}) => ({
  linkType: (linkType ?? DocumentLinkType.Invited) as DocumentLinkType,
  permission: (permission ?? Comment) as DocumentLinkPermission,
});

/** Permissions that people can get. */
export const SHARE_PERMISSION_BULK_UPDATE: ShareOption<DocumentLinkPermission>[] = [
  ...SHARE_PERMISSION,
  { label: 'Can Share', value: Share, icon: 'share-icon' },
];

/** Labels by role in upper case. */
export const SHARE_PERMISSION_ENUM: Partial<Record<string, string>> = Object.fromEntries(
  SHARE_PERMISSION_BULK_UPDATE.map(({ value, label }) => [value, label]),
);

/**
 * `getLinkTypeWithPermission` relies on this order, taking the first entry as restricted and the
 * second as open to anyone.
 */
export const WHO_CAN_OPEN_PDF_OPTIONS: ShareOption<DocumentLinkType>[] = [
  { label: 'Restricted', value: DocumentLinkType.Invited, icon: 'icon-lock' },
  { label: 'Anyone with the link', value: DocumentLinkType.Anyone, icon: 'icon-earth' },
];

/** Returns the same options, described for a link with this permission. */
export function getLinkTypeWithPermission(role: string | undefined): ShareOption<DocumentLinkType>[] {
  const [restricted, anyone] = WHO_CAN_OPEN_PDF_OPTIONS;
  // For the edit permission, the label "Can Edit" becomes "can edit", which gives "Anyone on the
  // Internet can edit with the link."
  const right = SHARE_PERMISSION_ENUM[role ?? '']?.toLowerCase() ?? '';
  // Spreads into new objects, so the shared options keep no description from an earlier call.
  return [
    { ...restricted, description: 'Only shared people can open with the link.' },
    { ...anyone, description: `Anyone on the Internet ${right} with the link.` },
  ];
}

/** The tabs of the share screens; personal documents have no members. */
export const ShareOrgFilterTypes = {
  Member: 'member',
  Invited: 'invited',
  Request: 'request',
} as const;
export type ShareOrgFilterTypes = (typeof ShareOrgFilterTypes)[keyof typeof ShareOrgFilterTypes];

/**
 * The `Record` type makes the compiler demand a label for each tab that is added.
 */
export const shareTabLabels: Record<ShareOrgFilterTypes, string> = {
  member: 'Member list',
  invited: 'People invited list',
  request: 'Request list',
};
