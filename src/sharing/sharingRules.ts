import { DocService, RoleOfDocument, RoleOrgFilter, RoleTeamFilter, ShareRole } from '@/state/document/documentEnums';
import type { DocumentMember, Sharee } from '@/state/records';
import { ShareOrgFilterTypes } from './sharingVocabulary';

const { Member, Invited, Request } = ShareOrgFilterTypes;

/** Somebody on a share screen, whatever list they come from. */
export interface SharePerson {
  id: string;
  email: string;
  name?: string;
  avatarRemoteId?: string | null;
  /** On the document; of a requester, the wanted one. In small letters. */
  role: string;
  /** In the Zurava or team. */
  workspaceRole?: string;
}

export const asPerson = ({ _id, role, ...rest }: Sharee): SharePerson => ({
  ...rest,
  id: _id,
  role: role.toLowerCase(),
});

export const asMember = ({ userId, permission, role, ...rest }: DocumentMember): SharePerson => ({
  ...rest,
  id: userId,
  role: permission.toLowerCase(),
  workspaceRole: role?.toLowerCase(),
});

/** What decides who may do what on a share screen. Roles stand in small letters. */
export interface ShareView {
  /** The screen for documents of a Zurava or team. */
  isOrg: boolean;
  userId: string | undefined;
  ownerId: string | undefined;
  documentRole: string | undefined;
  /** The user's role in the list of invited people. */
  invitedRole: string | undefined;
  /** Where the document's file is. */
  service: string | undefined;
  /** The document belongs to the selected Zurava, or to the selected team. */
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
const isOwner = ({ documentRole, ownerId, userId }: ShareView) =>
  documentRole === owner || (!!userId && ownerId === userId);

/** The document's own Zurava, if that is the selected one. */
const ownOrgRole = ({ isMyOrg, orgRole }: ShareView) => (isMyOrg ? orgRole : undefined);

/** Runs the Zurava or team that the document belongs to. */
export const managesWorkspace = ({ isMyOrg, isMyTeam, orgRole, teamRole }: ShareView) =>
  (isMyOrg && orgRole !== RoleOrgFilter.MEMBER) || (isMyTeam && teamRole === RoleTeamFilter.ADMIN);

const isInOwnWorkspace = ({ isMyOrg, isMyTeam }: ShareView) => isMyOrg || isMyTeam;

/**
 * Whether the viewer leads to the link's setting; everybody else may only copy the link. Who runs a team has no say over
 * the rest of its Zurava, unless the document itself is theirs to share.
 */
export const canShareByLink = (view: ShareView) =>
  view.documentRole === owner ||
  (view.isMyOrg && (isAdminRole(view.orgRole) || (isAdminRole(view.teamRole) && isSharer(view))));

/** What the head of a share screen offers. */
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
      isOwner(view) ||
      (isSharer(view) && isInOwnWorkspace(view)),
    canChangeLink: isManager,
  };
}

/** The lists that the user may choose from; with none, only the first one shows. */
export function tabsOf(view: ShareView): ShareOrgFilterTypes[] {
  if (!view.isOrg) return view.invitedRole === owner || view.invitedRole === sharer ? [Invited, Request] : [];
  if (!isInOwnWorkspace(view) && !isSharer(view)) return [];
  const seesRequests = isSharer(view) || (view.isMyOrg && view.orgRole !== RoleOrgFilter.MEMBER);
  return [...(isInOwnWorkspace(view) ? [Member] : []), Invited, ...(seesRequests ? [Request] : [])];
}

export const firstTabOf = (view: ShareView) => (view.isOrg && isInOwnWorkspace(view) ? Member : Invited);

/** How the link is handed on from the foot of the screen. */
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

function canChangeOrgRole(view: ShareView, { id, role, workspaceRole }: SharePerson, tab: ShareOrgFilterTypes) {
  if (!isInOwnWorkspace(view) && id === view.userId) return true;
  const isOrgAdmin = isAdminRole(ownOrgRole(view));
  if (id === view.ownerId || (!isOrgAdmin && !isSharer(view))) return false;
  if (tab === Member && view.isMyTeam && !isAdminRole(view.teamRole)) return false;
  if (tab === Member && view.isMyOrg && !isOrgAdmin) return false;
  if (isAdminRole(workspaceRole)) return false;
  return isInOwnWorkspace(view) || role !== sharer;
}

/** What the user may do with one person of a list. */
export function personRules(view: ShareView, person: SharePerson, tab: ShareOrgFilterTypes) {
  const isOwn = person.id === view.userId;
  const isTheOwner = view.isOrg && person.id === view.ownerId;
  return {
    label: isTheOwner ? ShareRole.owner : ShareRole[person.role],
    canEditPermission: view.isOrg ? canChangeOrgRole(view, person, tab) : canChangeRole(view, person),
    canAcceptRequest: tab === Request && canAnswerRequests(view),
    /** Nobody changes their own role: they can only leave. */
    isSelfOnly: isOwn && (!view.isOrg || !isInOwnWorkspace(view)),
    canRemove: !view.isOrg || (tab === Invited && (isAdminRole(ownOrgRole(view)) || isSharer(view))),
  };
}

interface Lists {
  members: SharePerson[];
  invited: SharePerson[];
  requests: SharePerson[];
}

/** Whom a tab shows. The owner of a Zurava's document stands among its members. */
export function peopleOf(view: ShareView, tab: ShareOrgFilterTypes, { members, invited, requests }: Lists) {
  if (tab === Request) return requests;
  if (!view.isOrg) return invited;
  if (!isInOwnWorkspace(view)) return invited.filter(({ role }) => tab !== Invited || role !== owner);
  return tab === Member ? members : invited.filter(({ id, role }) => id !== view.ownerId && role !== owner);
}
