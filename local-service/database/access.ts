import type { Database } from './Database';
import type {
  DocumentLocation,
  DocumentRole,
  Folder,
  GrantedRole,
  Organization,
  OrganizationRole,
  Person,
  StoredDocument,
  Team,
  TeamRole,
} from './records';

const rolesByStrength: DocumentRole[] = ['GUEST', 'SPECTATOR', 'VIEWER', 'EDITOR', 'SHARER', 'OWNER'];

const strongerRole = (one: DocumentRole | null, other: DocumentRole | null): DocumentRole | null =>
  rolesByStrength.indexOf(one as DocumentRole) >= rolesByStrength.indexOf(other as DocumentRole) ? one : other;

export const isAtLeast = (role: DocumentRole | null, wanted: DocumentRole) =>
  role !== null && rolesByStrength.indexOf(role) >= rolesByStrength.indexOf(wanted);

export const isManaging = (role: OrganizationRole | TeamRole | null) =>
  role === 'organization_admin' || role === 'billing_moderator' || role === 'admin';

/** Whoever runs a team may also change the documents that belong to the whole Zurava; its folders and people not. */
export const isManagingDocuments = (role: OrganizationRole | TeamRole | null) =>
  isManaging(role) || role === 'team_admin';

export function organizationRole(person: Person | null, organization: Organization | undefined) {
  return (person && organization?.members.get(person._id)) ?? null;
}

/** A team belongs to the people in it; running the Zurava around it gives no way in. */
export function teamRole(person: Person | null, team: Team | undefined): TeamRole | null {
  return (person && team?.members.get(person._id)) ?? null;
}

export function locationRole(database: Database, person: Person | null, location: DocumentLocation) {
  if (location.type === 'ORGANIZATION') return organizationRole(person, database.organizations.get(location.orgId));
  if (location.type === 'ORGANIZATION_TEAM') return teamRole(person, database.teams.get(location.teamId));
  return null;
}

/** What membership in the Zurava or team gives on a document that lies there. */
export function memberRole(database: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  const role = locationRole(database, person, document.location);
  if (!person || !role) return null;
  if (document.ownerId === person._id) return 'OWNER';
  return isManagingDocuments(role) ? 'SHARER' : (document.memberRoles.get(person._id) ?? 'EDITOR');
}

export const invitedRole = (person: Person | null, document: StoredDocument): GrantedRole | null =>
  (person && document.sharees.get(person.email.toLowerCase())) ?? null;

/** Seen only because the owner invited this person. */
export const isSharedWith = (database: Database, person: Person | null, document: StoredDocument) =>
  document.ownerId !== person?._id &&
  invitedRole(person, document) !== null &&
  memberRole(database, person, document) === null;

/** The role that somebody has without the help of a link. */
export function ownRole(database: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  if (person && document.location.type === 'PERSONAL' && document.ownerId === person._id) return 'OWNER';
  return strongerRole(memberRole(database, person, document), invitedRole(person, document));
}

export function documentRole(database: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  return ownRole(database, person, document) ?? (document.link.linkType === 'ANYONE' ? 'GUEST' : null);
}

export type FolderRole = 'MANAGER' | 'OWNER' | 'MEMBER';

export function folderRole(database: Database, person: Person | null, folder: Folder): FolderRole | null {
  if (!person) return null;
  if (folder.location.type === 'PERSONAL') return folder.location.personId === person._id ? 'OWNER' : null;
  const role = locationRole(database, person, folder.location);
  return role && (isManaging(role) ? 'MANAGER' : 'MEMBER');
}

/** Everybody who sees something because of where it lies. */
export function peopleAtLocation(database: Database, location: DocumentLocation): Person[] {
  const ids =
    location.type === 'PERSONAL'
      ? [location.personId]
      : location.type === 'ORGANIZATION'
        ? (database.organizations.get(location.orgId)?.members.keys() ?? [])
        : (database.teams.get(location.teamId)?.members.keys() ?? []);
  return [...ids].flatMap((id) => database.people.get(id) ?? []);
}

export function peopleOfDocument(database: Database, document: StoredDocument): Person[] {
  const invited = [...document.sharees.keys()].flatMap((email) => database.personByEmail(email) ?? []);
  return [...new Set([...peopleAtLocation(database, document.location), ...invited])];
}
