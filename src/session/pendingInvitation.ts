import { LocalStorageService, StorageKey } from '@/state/localStorageService';

export interface PendingInvitation {
  invitationEmail?: string;
  invitationToken?: string;
  /** True once the invited address has been shown to somebody else. From then on, anybody can sign in. */
  isInvitationOptional?: boolean;
}

/**
 * Keeps an invitation to a Zurava that was opened without an account. The next sign-in accepts it, whether it starts on
 * the sign-in screen or over a document, and even if the phone ended the app meanwhile.
 */
export const keepInvitation = (invitation: PendingInvitation) =>
  LocalStorageService.save(StorageKey.invitation, JSON.stringify(invitation));

export const readInvitation = (): PendingInvitation =>
  JSON.parse(LocalStorageService.getString(StorageKey.invitation) || '{}');

export const forgetInvitation = () => keepInvitation({});
