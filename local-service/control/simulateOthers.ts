/*
 * Carries out changes to a person's access that somebody else would normally make. Both functions
 * look up the records first, pick the user in whose name the change happens, and pass it to the
 * regular sharing or membership code, so that its effects are the same as in real use. In both, a
 * missing role takes the access away.
 */
import { fail } from '../database/errors';
import type { GrantedRole, OrganizationRole, Person, TeamRole } from '../database/records';
import { addMember, changeMemberRole, changeTeamMember, managersOf, removeMember } from '../organizations/membership';
import { findByUrl } from '../organizations/organizationUrl';
import type { Services } from '../server/services';
import { grant, revoke } from '../sharing/grants';

/**
 * Also serves as the list of roles that can be granted: `editor` is found after conversion to
 * upper case, whereas `OWNER` and `GUEST` are rejected as invalid input.
 */
const rolesByWord: Record<string, GrantedRole> = {
  SHARER: 'SHARER',
  EDITOR: 'EDITOR',
  VIEWER: 'VIEWER',
  SPECTATOR: 'SPECTATOR',
};

/** Changes a user's access as the document's owner would, and notifies open viewers. */
export function setAccess(
  service: Services<'database' | 'live' | 'push' | 'mail' | 'sockets'>,
  person: Person,
  documentId: string,
  role?: string | null,
) {
  const { sockets, database } = service;
  const document = database.documents.get(documentId) ?? fail('document_not_found');
  const owner = database.people.get(document.ownerId) ?? fail('user_not_found');
  const payload = { userId: person._id, linkType: document.link.linkType };
  // An empty string revokes access too, like null and undefined.
  if (!role) {
    revoke(service, document, person.email, owner);
    return sockets.emitToUser(person._id, `removeFromShareList-${documentId}`, payload);
  }
  // The role is looked up before `grant` runs, so an unknown word changes nothing and sends no
  // event.
  grant(service, document, person.email, rolesByWord[role.toUpperCase()] ?? fail('invalid_input'), owner);
  sockets.emitToUser(person._id, `updatePermission-${documentId}`, payload);
}

type Membership = { orgUrl: string; role?: string | null; team?: string };

/** Changes a user's role in a Zurava or, with `team`, in that team, as an administrator would. */
export function setMember(
  service: Services<'database' | 'live' | 'push' | 'sockets'>,
  person: Person,
  { orgUrl, role, team: teamName }: Membership,
) {
  const organization = findByUrl(service.database, orgUrl) ?? fail('organization_not_found');
  // Prefers a manager other than the person concerned. If there is none, the person acts on
  // themselves.
  const actor = managersOf(service, organization).find(({ _id }) => _id !== person._id) ?? person;
  if (teamName) {
    // Different Zuravas may have teams of the same name, so the name alone isn't enough.
    const team = [...service.database.teams.values()].find(
      ({ orgId, name }) => orgId === organization._id && name === teamName,
    );
    if (!team) return fail('organization_team_not_found');
    return changeTeamMember(service, team, person, (role as TeamRole) || null, actor);
  }
  if (!role) return removeMember(service, organization, person, actor);
  // Existing members get another role, and anybody else is added with it.
  if (organization.members.has(person._id)) {
    return changeMemberRole(service, organization, person, role as OrganizationRole, actor);
  }
  addMember(service, organization, person, role as OrganizationRole);
}
