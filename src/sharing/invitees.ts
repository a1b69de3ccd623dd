import { RoleOrgFilter } from '@/state/document/documentEnums';
import type { DocumentMember, FoundUser } from '@/state/records';

/** Accounts with this status can't be invited. */
const blockedStatus: (string | undefined)[] = ['USER_DELETING', 'USER_UNALLOWED'];

export const isBlocked = ({ status }: FoundUser) => blockedStatus.includes(status);

interface InviteeContext {
  isPersonal: boolean | undefined;
  ownerId: string | undefined;
  /** Members of the Zurava or team that owns the document. */
  members: DocumentMember[];
  userEmail: string | undefined;
}

/**
 * True if the person already has access as a member. Managers can still invite plain members, to give them more
 * permissions.
 */
export function hasAccessAsMember(found: FoundUser, { isPersonal, ownerId, members, userEmail }: InviteeContext) {
  const roleOf = (member: DocumentMember | undefined) => member?.role?.toLowerCase();
  const byEmail = (email: string | undefined) => members.find((member) => member.email === email);
  const isPrivileged = !isPersonal && roleOf(byEmail(userEmail)) !== RoleOrgFilter.MEMBER;
  const member = byEmail(found.email);
  const isPlainMember = !isPersonal && roleOf(member) === RoleOrgFilter.MEMBER && member?.userId !== ownerId;
  return !(isPrivileged && isPlainMember) && members.some(({ userId }) => userId === found._id);
}

/** Returns the found people without duplicates and without those already chosen. */
export function selectablePeople(found: FoundUser[], chosen: FoundUser[]) {
  const seen = new Set(chosen.map(({ email }) => email));
  return found.filter(({ email }) => !seen.has(email) && seen.add(email));
}

/** Title of the confirmation before a Zurava's document is shared with people outside it. */
export function outsidersTitle([{ email }, ...others]: FoundUser[], organizationName: string | undefined) {
  const subject = others.length > 0 ? `${email} + ${others.length} other aren't members` : `${email} isn't a member`;
  return `${subject} of ${organizationName ? `${organizationName} ` : ''}zurava`;
}
