import { RoleOrgFilter } from '@/state/document/documentEnums';
import type { DocumentMember, FoundUser } from '@/state/records';

/** States in which the service leaves nobody a choice. */
const blockedStatus: (string | undefined)[] = ['USER_DELETING', 'USER_UNALLOWED'];

export const isBlocked = ({ status }: FoundUser) => blockedStatus.includes(status);

interface InviteeContext {
  isPersonal: boolean | undefined;
  ownerId: string | undefined;
  /** Of the Zurava or team that owns the document. */
  members: DocumentMember[];
  userEmail: string | undefined;
}

/** Members have the document already. Who runs the place may still invite plain members to do more. */
export function hasAccessAsMember(found: FoundUser, { isPersonal, ownerId, members, userEmail }: InviteeContext) {
  const roleOf = (member: DocumentMember | undefined) => member?.role?.toLowerCase();
  const byEmail = (email: string | undefined) => members.find((member) => member.email === email);
  const isPrivileged = !isPersonal && roleOf(byEmail(userEmail)) !== RoleOrgFilter.MEMBER;
  const member = byEmail(found.email);
  const isPlainMember = !isPersonal && roleOf(member) === RoleOrgFilter.MEMBER && member?.userId !== ownerId;
  return !(isPrivileged && isPlainMember) && members.some(({ userId }) => userId === found._id);
}

/** Who of the found people can be shown: each address once, and none that is chosen already. */
export function selectablePeople(found: FoundUser[], chosen: FoundUser[]) {
  const seen = new Set(chosen.map(({ email }) => email));
  return found.filter(({ email }) => !seen.has(email) && seen.add(email));
}

/** The question before people from outside get a Zurava's document. */
export function outsidersTitle([{ email }, ...others]: FoundUser[], organizationName: string | undefined) {
  const subject = others.length > 0 ? `${email} + ${others.length} other aren't members` : `${email} isn't a member`;
  return `${subject} of ${organizationName ? `${organizationName} ` : ''}zurava`;
}
