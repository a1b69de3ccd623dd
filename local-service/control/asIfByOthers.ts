/*
 * Changes access to documents and membership in organizations and teams as if another user had
 * done it, so that a tester can watch how the app of the affected person reacts. Each function
 * first finds the records and someone to act, then calls the regular sharing or membership
 * functions. An empty role means removal throughout.
 */
import { addMember, changeMemberRole, changeTeamMember, managersOf, removeMember } from '../organizations/membership';
import { findByUrl } from '../organizations/organizationUrl';
import type { Parts } from '../server/parts';
import { grant, revoke } from '../sharing/grants';
import type { GrantedRole, OrganizationRole, Person, TeamRole } from '../world/records';
import { refuse } from '../world/refusal';

/**
 * The keys are in capitals because setAccess converts the given role first, so "editor" works as
 * well.
 */
const rolesByWord: Record<string, GrantedRole> = {
  SHARER: 'SHARER',
  EDITOR: 'EDITOR',
  VIEWER: 'VIEWER',
  SPECTATOR: 'SPECTATOR',
};

/** What a document's owner would do in an app of his own, the message to open viewers included. */
export function setAccess(
  service: Parts<'world' | 'live' | 'push' | 'mail' | 'sockets'>,
  person: Person,
  documentId: string,
  role?: string | null,
) {
  const { sockets, world } = service;
  const document = world.documents.get(documentId) ?? refuse('document_not_found');
  const owner = world.people.get(document.ownerId) ?? refuse('user_not_found');
  const payload = { userId: person._id, linkType: document.link.linkType };
  if (!role) {
    revoke(service, document, person.email, owner);
    return sockets.tellPerson(person._id, `removeFromShareList-${documentId}`, payload);
  }
  // An unknown role is refused while the arguments are evaluated, before anything is granted.
  grant(service, document, person.email, rolesByWord[role.toUpperCase()] ?? refuse('invalid_input'), owner);
  sockets.tellPerson(person._id, `updatePermission-${documentId}`, payload);
}

type Membership = { orgUrl: string; role?: string | null; team?: string };

/** What an administrator of the Zurava would do; with a team's name, of that team. */
export function setMember(
  service: Parts<'world' | 'live' | 'push' | 'sockets'>,
  person: Person,
  { orgUrl, role, team: teamName }: Membership,
) {
  const organization = findByUrl(service.world, orgUrl) ?? refuse('organization_not_found');
  // Prefers a manager other than the person concerned, so the change comes from someone else. If
  // there is none, the person acts himself.
  const actor = managersOf(service, organization).find(({ _id }) => _id !== person._id) ?? person;
  if (teamName) {
    const team = [...service.world.teams.values()].find(
      ({ orgId, name }) => orgId === organization._id && name === teamName,
    );
    if (!team) return refuse('organization_team_not_found');
    // With a team's name, only this call is made and the steps for the organization below are
    // skipped. An empty role becomes null.
    return changeTeamMember(service, team, person, (role as TeamRole) || null, actor);
  }
  if (!role) return removeMember(service, organization, person, actor);
  // A role for someone who is already a member changes that membership; otherwise the person is
  // added.
  if (organization.members.has(person._id)) {
    return changeMemberRole(service, organization, person, role as OrganizationRole, actor);
  }
  addMember(service, organization, person, role as OrganizationRole);
}
