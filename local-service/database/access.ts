import type { Database } from './Database';
import type {
  DocumentRole,
  Folder,
  GrantedRole,
  Organization,
  OrganizationRole,
  Person,
  Place,
  StoredDocument,
  Team,
  TeamRole,
} from './records';

const strength: DocumentRole[] = ['GUEST', 'SPECTATOR', 'VIEWER', 'EDITOR', 'SHARER', 'OWNER'];

const strongerRole = (one: DocumentRole | null, other: DocumentRole | null): DocumentRole | null =>
  strength.indexOf(one as DocumentRole) >= strength.indexOf(other as DocumentRole) ? one : other;

export const isAtLeast = (role: DocumentRole | null, wanted: DocumentRole) =>
  role !== null && strength.indexOf(role) >= strength.indexOf(wanted);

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

export function placeRole(world: Database, person: Person | null, place: Place) {
  if (place.type === 'ORGANIZATION') return organizationRole(person, world.organizations.get(place.orgId));
  if (place.type === 'ORGANIZATION_TEAM') return teamRole(person, world.teams.get(place.teamId));
  return null;
}

/** What membership in the Zurava or team gives on a document that lies there. */
export function memberRole(world: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  const role = placeRole(world, person, document.place);
  if (!person || !role) return null;
  if (document.ownerId === person._id) return 'OWNER';
  return isManagingDocuments(role) ? 'SHARER' : (document.memberRoles.get(person._id) ?? 'EDITOR');
}

export const invitedRole = (person: Person | null, document: StoredDocument): GrantedRole | null =>
  (person && document.sharees.get(person.email.toLowerCase())) ?? null;

/** Seen only because the owner invited this person. */
export const isSharedWith = (world: Database, person: Person | null, document: StoredDocument) =>
  document.ownerId !== person?._id &&
  invitedRole(person, document) !== null &&
  memberRole(world, person, document) === null;

/** The role that somebody has without the help of a link. */
export function ownRole(world: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  if (person && document.place.type === 'PERSONAL' && document.ownerId === person._id) return 'OWNER';
  return strongerRole(memberRole(world, person, document), invitedRole(person, document));
}

export function documentRole(world: Database, person: Person | null, document: StoredDocument): DocumentRole | null {
  return ownRole(world, person, document) ?? (document.link.linkType === 'ANYONE' ? 'GUEST' : null);
}

export type FolderRole = 'MANAGER' | 'OWNER' | 'MEMBER';

export function folderRole(world: Database, person: Person | null, folder: Folder): FolderRole | null {
  if (!person) return null;
  if (folder.place.type === 'PERSONAL') return folder.place.personId === person._id ? 'OWNER' : null;
  const role = placeRole(world, person, folder.place);
  return role && (isManaging(role) ? 'MANAGER' : 'MEMBER');
}

/** Everybody who sees something because of where it lies. */
export function peopleOfPlace(world: Database, place: Place): Person[] {
  const ids =
    place.type === 'PERSONAL'
      ? [place.personId]
      : place.type === 'ORGANIZATION'
        ? (world.organizations.get(place.orgId)?.members.keys() ?? [])
        : (world.teams.get(place.teamId)?.members.keys() ?? []);
  return [...ids].flatMap((id) => world.people.get(id) ?? []);
}

export function peopleOfDocument(world: Database, document: StoredDocument): Person[] {
  const invited = [...document.sharees.keys()].flatMap((email) => world.personByEmail(email) ?? []);
  return [...new Set([...peopleOfPlace(world, document.place), ...invited])];
}
