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

/** Team admins may also manage documents of the whole Zurava, but not its folders and members. */
export const isManagingDocuments = (role: OrganizationRole | TeamRole | null) =>
  isManaging(role) || role === 'team_admin';

export function organizationRole(person: Person | null, organization: Organization | undefined) {
  return (person && organization?.members.get(person._id)) ?? null;
}

/** Only team members have a role. Admins of the Zurava don't get access automatically. */
export function teamRole(person: Person | null, team: Team | undefined): TeamRole | null {
  return (person && team?.members.get(person._id)) ?? null;
}

export function locationRole(database: Database, person: Person | null, location: DocumentLocation) {
  if (location.type === 'ORGANIZATION') return organizationRole(person, database.organizations.get(location.orgId));
  if (location.type === 'ORGANIZATION_TEAM') return teamRole(person, database.teams.get(location.teamId));
  return null;
}

/** Returns the role that the person has as a member of the document's Zurava or team. */
export function memberRole(database: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  const role = locationRole(database, person, document.location);
  if (!person || !role) return null;
  if (document.ownerId === person._id) return 'OWNER';
  return isManagingDocuments(role) ? 'SHARER' : (document.memberRoles.get(person._id) ?? 'EDITOR');
}

export const invitedRole = (person: Person | null, document: StoredDocument): GrantedRole | null =>
  (person && document.sharees.get(person.email.toLowerCase())) ?? null;

/** Returns the person's role, ignoring access by link. */
export function ownRole(database: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  if (person && document.location.type === 'PERSONAL' && document.ownerId === person._id) return 'OWNER';
  return strongerRole(memberRole(database, person, document), invitedRole(person, document));
}

/** Users who have left the document's Zurava or team don't own it any more, even if they have created it. */
export const isOwner = (database: Database, person: Person | null, document: StoredDocument) =>
  ownRole(database, person, document) === 'OWNER';

/** Returns the user who has created the document, or undefined if they don't own it any more. */
export function ownerOf(database: Database, document: StoredDocument) {
  const creator = database.people.get(document.ownerId);
  return creator && isOwner(database, creator, document) ? creator : undefined;
}

/** True if the person can see the document only because they were invited. */
export const isSharedWith = (database: Database, person: Person | null, document: StoredDocument) =>
  invitedRole(person, document) !== null &&
  memberRole(database, person, document) === null &&
  !isOwner(database, person, document);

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

/** Returns everyone who can see documents and folders in this location. */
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
