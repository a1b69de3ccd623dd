import { DocService, RoleOfDocument, RoleOrgFilter, RoleTeamFilter, ShareRole } from '@/state/document/documentEnums';
import type { DocumentMember, Sharee } from '@/state/records';
import { ShareOrgFilterTypes } from './sharingVocabulary';

const { Member, Invited, Request } = ShareOrgFilterTypes;

/** A person on any list of the share screen. */
export interface SharePerson {
  id: string;
  email: string;
  name?: string;
  avatarRemoteId?: string;
  /** Role in the document, or the requested role. Lower case. */
  role: string;
  /** Role in the Zurava or team. */
  workspaceRole?: string;
}

export const asPerson = ({ _id, role = '', ...rest }: Sharee): SharePerson => ({
  ...rest,
  id: _id,
  role: role.toLowerCase(),
});

export const asMember = ({ userId, permission = '', role, ...rest }: DocumentMember): SharePerson => ({
  ...rest,
  id: userId,
  role: permission.toLowerCase(),
  workspaceRole: role?.toLowerCase(),
});

/** What the user's permissions on a share screen depend on. Roles are in lower case. */
export interface ShareView {
  /** True on the share screen for documents of a Zurava or team. */
  isOrg: boolean;
  userId: string | undefined;
  ownerId: string | undefined;
  documentRole: string | undefined;
  /** The user's role in the list of invited people. */
  invitedRole: string | undefined;
  /** Storage provider of the document's file. */
  service: string | undefined;
  /** True if the document belongs to one of the user's Zuravas, or to one of their teams for `isMyTeam`. */
  isMyOrg: boolean;
  isMyTeam: boolean;
  orgRole: string | undefined;
  teamRole: string | undefined;
}

const owner = RoleOfDocument.OWNER.toLowerCase();
const sharer = RoleOfDocument.SHARER.toLowerCase();

const adminRole: (string | undefined)[] = [
  RoleOrgFilter.BILLING_MODERATOR,
  RoleOrgFilter.ORGANIZATION_ADMIN,
  RoleOrgFilter.TEAM_ADMIN,
  RoleOrgFilter.ADMIN,
];

const isAdminRole = (role: string | undefined) => adminRole.includes(role);

const isSharer = ({ documentRole }: ShareView) => documentRole === sharer;

/**
 * The server may not say so in the member list. Elsewhere only the role counts: a document's creator who has left its
 * Zurava or team can be invited like everyone else.
 */
const isOwnerEntry = (view: ShareView, { id, role }: SharePerson, tab: ShareOrgFilterTypes) =>
  role === owner || (tab === Member && id === view.ownerId);

/** The user's role in the document's Zurava. */
const ownOrgRole = ({ isMyOrg, orgRole }: ShareView) => (isMyOrg ? orgRole : undefined);

/** True if the user manages the Zurava or team that the document belongs to. */
export const managesWorkspace = ({ isMyOrg, isMyTeam, orgRole, teamRole }: ShareView) =>
  (isMyOrg && orgRole !== RoleOrgFilter.MEMBER) || (isMyTeam && teamRole === RoleTeamFilter.ADMIN);

const isInOwnWorkspace = ({ isMyOrg, isMyTeam }: ShareView) => isMyOrg || isMyTeam;

/**
 * True if the viewer offers the link settings; other users can only copy the link. Team administrators have no say over
 * the rest of the Zurava, so they must also be sharers.
 */
export const canShareByLink = (view: ShareView) =>
  view.documentRole === owner ||
  (view.isMyOrg && (isAdminRole(view.orgRole) || (isAdminRole(view.teamRole) && isSharer(view))));

/** What the user can do in the header of the share screen. */
export function headerRules(view: ShareView) {
  const isStoredHere = view.service === DocService.LOCAL;
  if (!view.isOrg) {
    const isOwnDocument = view.documentRole === owner;
    return {
      canInvite: isOwnDocument || isSharer(view),
      canUpdateAll: isOwnDocument,
      canChangeLink: isOwnDocument && isStoredHere,
    };
  }
  const isManager = managesWorkspace(view);
  return {
    canInvite: isManager || isSharer(view),
    canUpdateAll:
      isAdminRole(ownOrgRole(view)) ||
      isAdminRole(view.teamRole) ||
      view.documentRole === owner ||
      (isSharer(view) && isInOwnWorkspace(view)),
    canChangeLink: isManager,
  };
}

/** Returns the tabs that the user can switch between. If there are none, only the first list is shown. */
export function tabsOf(view: ShareView): ShareOrgFilterTypes[] {
  if (!view.isOrg) return view.invitedRole === owner || view.invitedRole === sharer ? [Invited, Request] : [];
  if (!isInOwnWorkspace(view) && !isSharer(view)) return [];
  const seesRequests = isSharer(view) || (view.isMyOrg && view.orgRole !== RoleOrgFilter.MEMBER);
  return [...(isInOwnWorkspace(view) ? [Member] : []), Invited, ...(seesRequests ? [Request] : [])];
}

export const firstTabOf = (view: ShareView) => (view.isOrg && isInOwnWorkspace(view) ? Member : Invited);

/** Whether the footer offers to share the link, only to copy it, or neither. */
export function linkActionOf(view: ShareView): 'share' | 'copy' | undefined {
  const canShareIt = view.isOrg
    ? isAdminRole(ownOrgRole(view)) || isAdminRole(view.teamRole)
    : view.documentRole === owner && view.service === DocService.LOCAL;
  if (canShareIt) return 'share';
  return isSharer(view) ? 'copy' : undefined;
}

const canAnswerRequests = (view: ShareView) =>
  view.isOrg
    ? isAdminRole(ownOrgRole(view)) || isSharer(view) || (view.isMyTeam && isAdminRole(view.teamRole))
    : view.invitedRole === owner || view.invitedRole === sharer;

function canChangeRole({ invitedRole, userId }: ShareView, { id, role }: SharePerson) {
  if (role === owner) return false;
  return id === userId || invitedRole === owner || (invitedRole === sharer && role !== sharer);
}

function canChangeOrgRole(view: ShareView, person: SharePerson, tab: ShareOrgFilterTypes) {
  const { id, role, workspaceRole } = person;
  if (!isInOwnWorkspace(view) && id === view.userId) return true;
  const isOrgAdmin = isAdminRole(ownOrgRole(view));
  if (isOwnerEntry(view, person, tab) || (!isOrgAdmin && !isSharer(view))) return false;
  if (tab === Member && view.isMyTeam && !isAdminRole(view.teamRole)) return false;
  if (tab === Member && view.isMyOrg && !isOrgAdmin) return false;
  if (isAdminRole(workspaceRole)) return false;
  return isInOwnWorkspace(view) || role !== sharer;
}

/** What the user can do with a person on a list. */
export function personRules(view: ShareView, person: SharePerson, tab: ShareOrgFilterTypes) {
  const isOwn = person.id === view.userId;
  return {
    label: ShareRole[view.isOrg && isOwnerEntry(view, person, tab) ? owner : person.role],
    canEditPermission: view.isOrg ? canChangeOrgRole(view, person, tab) : canChangeRole(view, person),
    canAcceptRequest: tab === Request && canAnswerRequests(view),
    /** Users can't change their own role, only leave. */
    isSelfOnly: isOwn && (!view.isOrg || !isInOwnWorkspace(view)),
    canRemove: !view.isOrg || (tab === Invited && (isAdminRole(ownOrgRole(view)) || isSharer(view))),
  };
}

interface Lists {
  members: SharePerson[];
  invited: SharePerson[];
  requests: SharePerson[];
}

/** Returns the people of a tab. The owner of a Zurava's document is listed among its members. */
export function peopleOf(view: ShareView, tab: ShareOrgFilterTypes, { members, invited, requests }: Lists) {
  if (tab === Request) return requests;
  if (!view.isOrg) return invited;
  if (!isInOwnWorkspace(view)) return invited.filter(({ role }) => tab !== Invited || role !== owner);
  return tab === Member ? members : invited.filter(({ role }) => role !== owner);
}
