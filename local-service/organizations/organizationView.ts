/*
 * Turns stored records into the answers that GraphQL sends, as seen by the caller: roles, the
 * default mark and the list of teams depend on the person in the request context.
 * `organizationView` builds on `teamView`, and both pick their folders by location.
 * `suggestedOrganizationView` is for people who haven't joined, so it leaves out folders, teams
 * and payment. None of these functions checks access, which is up to the resolvers.
 */
import type { OrganizationData, TeamData } from '@/state/records';
import { organizationRole, teamRole } from '../database/access';
import type { Folder, Organization, Person, Team } from '../database/records';
import type { RequestContext } from '../server/RequestContext';
import type { Sent } from '../server/Sent';

type MemberOptions = { options?: { limit?: number } | null };

/** GraphQL calls `members` with the arguments of that field. */
type OrganizationView = Sent<Omit<OrganizationData, 'members'>> & {
  members: (args: MemberOptions) => OrganizationData['members'];
};

const folderReferences = (folders: Iterable<Folder>, belongs: (folder: Folder) => boolean) =>
  [...folders].filter(belongs).map(({ _id, name, color }) => ({ _id, name, color, canOpen: true }));

/**
 * The limit is applied to the ids before the people are looked up, so the list gets shorter than
 * the limit if a person's record is gone. A limit of null has to become undefined, because
 * `slice(0, null)` would return nothing instead of everybody.
 */
const members = (call: RequestContext, organization: Organization) => (args: MemberOptions) =>
  [...organization.members.keys()]
    .slice(0, args.options?.limit ?? undefined)
    .flatMap((id) => call.database.people.get(id) ?? [])
    .map(({ _id, name, avatarRemoteId }: Person) => ({ _id, name, avatarRemoteId }));

export function teamView(call: RequestContext, team: Team): Sent<TeamData> {
  return {
    _id: team._id,
    name: team.name,
    avatarRemoteId: team.avatarRemoteId,
    roleOfUser: teamRole(call.person, team),
    folders: folderReferences(
      call.database.folders.values(),
      ({ location }) => location.type === 'ORGANIZATION_TEAM' && location.teamId === team._id,
    ),
  };
}

export function organizationView(call: RequestContext, organization: Organization): OrganizationView {
  const { person, database } = call;
  // Teams in which the caller has no role are left out, and `totalTeam` counts the rest: a member
  // of two teams out of five gets 2. `totalMember`, in contrast, counts everybody.
  const teams = [...database.teams.values()].filter(
    (team) => team.orgId === organization._id && teamRole(person, team) !== null,
  );
  return {
    _id: organization._id,
    name: organization.name,
    avatarRemoteId: organization.avatarRemoteId,
    payment: { type: organization.paymentType, customerRemoteId: `cus_${organization._id.slice(-8)}` },
    url: organization.url,
    domain: organization.domain,
    totalMember: organization.members.size,
    isDefault: person.defaultWorkspace === organization._id,
    userRole: organizationRole(person, organization),
    folders: folderReferences(
      database.folders.values(),
      ({ location }) => location.type === 'ORGANIZATION' && location.orgId === organization._id,
    ),
    members: members(call, organization),
    totalTeam: teams.length,
    teams: teams.map((team) => teamView(call, team)),
  };
}

export function suggestedOrganizationView(call: RequestContext, organization: Organization, status: string) {
  const { _id, name, avatarRemoteId, url, domain } = organization;
  return {
    _id,
    name,
    avatarRemoteId,
    url,
    domain,
    isMainOrgOfUser: isMainOrganization(call.person, organization),
    totalMember: organization.members.size,
    settings: { domainVisibility: organization.domainVisibility },
    status,
    members: members(call, organization),
  };
}

/**
 * The @ makes the whole domain count: "pine.example" matches neither an address at
 * "harborpine.example" nor one at "mail.pine.example". The domain has to be stored in lower case,
 * since only the address is converted. Without the first check, an empty domain would be compared
 * as a bare @.
 */
export const isMainOrganization = (person: Person, { domain }: Organization) =>
  domain !== '' && person.email.toLowerCase().endsWith(`@${domain}`);
