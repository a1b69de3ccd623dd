/*
 * Changes who belongs to organizations and teams and with which role. The functions here take the
 * actor's permission as given, so callers must check it first. They update the member maps before
 * sending anything, so receivers that look at the database see the new state. The affected person
 * is told through live events, socket messages and notifications, in a mix that depends on the
 * change.
 */
import { isManaging } from '../database/access';
import type { Organization, OrganizationRole, Person, Team, TeamRole } from '../database/records';
import { aboutOrganization, aboutPerson, notify, withdrawNotifications } from '../notifications/notify';
import type { Services } from '../server/services';

/**
 * Returning an empty array lets flatMap drop members who don't manage and ids without a person
 * record.
 */
export const managersOf = ({ database }: Services<'database'>, organization: Organization) =>
  [...organization.members].flatMap(([id, role]) => (isManaging(role) ? (database.people.get(id) ?? []) : []));

/**
 * Joining settles whatever was pending: the invitation, the join request and the invite
 * notifications for this organization. Map.set overwrites, so calling this for an existing member
 * replaces their role.
 */
export function addMember(
  service: Services<'database' | 'live'>,
  organization: Organization,
  person: Person,
  role: OrganizationRole = 'member',
) {
  organization.members.set(person._id, role);
  organization.invitations.delete(person.email.toLowerCase());
  organization.joinRequests.delete(person._id);
  withdrawNotifications(
    service,
    ({ personId, tab, entity }) => personId === person._id && tab === 'INVITES' && entity.id === organization._id,
  );
}

export function changeMemberRole(
  service: Services<'database' | 'live' | 'push'>,
  organization: Organization,
  person: Person,
  role: OrganizationRole,
  actor: Person,
) {
  organization.members.set(person._id, role);
  service.live.publish('updateOrgMemberRole', person._id, { orgId: organization._id, role }, organization._id);
  notify(service, [person], 'updateOrganizationRole', {
    actor,
    entity: aboutOrganization(organization),
    target: aboutPerson(person, { role }),
  });
}

export function removeMember(
  service: Services<'database' | 'live' | 'push' | 'sockets'>,
  organization: Organization,
  person: Person,
  actor: Person,
) {
  // Team membership is stored separately, so it has to be removed too, or the person would stay in
  // the organization's teams.
  for (const team of service.database.teams.values()) {
    if (team.orgId === organization._id) team.members.delete(person._id);
  }
  organization.members.delete(person._id);
  // Clears references that would otherwise point to an organization the person has left.
  if (person.lastAccessedOrgUrl === organization.url) person.lastAccessedOrgUrl = null;
  if (person.defaultWorkspace === organization._id) person.defaultWorkspace = null;
  service.live.publish('removeOrgMember', person._id, organization, organization._id);
  service.sockets.emitToUser(person._id, 'removeOrgMember', { userId: person._id });
  // The person is passed directly, so they are still notified although they are no longer a
  // member.
  notify(service, [person], 'removeOrganizationMember', {
    actor,
    entity: aboutOrganization(organization),
    target: aboutPerson(person),
  });
}

/**
 * A role of null removes the person from the team; any other role adds them or changes the one
 * they have.
 */
export function changeTeamMember(
  service: Services<'database' | 'live' | 'push' | 'sockets'>,
  team: Team,
  person: Person,
  role: TeamRole | null,
  actor: Person,
) {
  const organization = service.database.organizations.get(team.orgId);
  const before = team.members.get(person._id);
  // Setting the role a person already has ends here, without messages.
  if (!organization || before === role) return;
  // Keeps the organization's data and avatar under the team's id, name and type.
  const aboutTeam = { ...aboutOrganization(organization), id: team._id, name: team.name, type: 'team' };
  if (role === null) {
    team.members.delete(person._id);
    service.sockets.emitToUser(person._id, 'removeTeamMember', { userId: person._id });
    service.sockets.emitToUser(person._id, 'updateTeam', {
      type: 'REMOVE_MEMBER',
      userId: person._id,
      targetOrgId: team.orgId,
      teamId: team._id,
      teamName: team.name,
    });
    notify(service, [person], 'removeTeamMember', { actor, entity: aboutTeam, target: aboutPerson(person) });
    return;
  }
  team.members.set(person._id, role);
  // before was read ahead of the update, so it tells a changed role from a new member. A change
  // just sends a socket event, while a new member gets a notification with the person as entity
  // and the team as target.
  if (before) service.sockets.emitToUser(person._id, 'changeTeamRole', { userId: person._id });
  else notify(service, [person], 'addTeamMember', { actor, entity: aboutPerson(person), target: aboutTeam });
}
