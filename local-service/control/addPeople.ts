import { fail } from '../database/errors';
import { newOrganization, newPerson, newTeam } from '../database/newRecords';
import type { DocumentLocation, Organization, OrganizationRole, Person, Team, TeamRole } from '../database/records';
import { newOrganizationUrl } from '../organizations/organizationUrl';
import { addSampleDocument } from '../seed/seedDatabase';
import type { Services } from '../server/services';

export type PersonInput = {
  email: string;
  name?: string;
  password?: string;
  about?: string;
  paymentType?: string;
  /** A date, such as "2021-05-01": accounts from before mid-2022 see no onboarding. */
  createdAt?: string;
  /** False if the user hasn't been told yet that every workspace has its own My Documents. */
  hasInformedMyDocumentUpload?: boolean;
  /** URL of the Zurava that the user's personal documents were migrated to. */
  migratedOrgUrl?: string;
  /**
   * By default, the user has already responded. "NEVER_INTERACT" shows the rating prompt after the first annotation,
   * share or download.
   */
  feedbackPrompt?: Person['feedbackPrompt'];
  /** Created if no Zurava has this name. */
  organization?: { name: string; role?: OrganizationRole } & Partial<Pick<Organization, 'domain' | 'domainVisibility'>>;
  /** Created if the Zurava has no team with this name. */
  team?: { name: string; role?: TeamRole };
  /** Number or names of documents to add to the team, else to the Zurava, else to the personal workspace. */
  documents?: number | string[];
};

function joinOrganization(
  { database }: Services<'database'>,
  person: Person,
  wanted: NonNullable<PersonInput['organization']>,
): Organization {
  const known = [...database.organizations.values()].find(({ name }) => name === wanted.name);
  const { role: _role, ...given } = wanted;
  const organization = known ?? newOrganization(database, { ...given, url: newOrganizationUrl(database, wanted.name) });
  const roleBefore = organization.members.get(person._id);
  organization.members.set(person._id, wanted.role ?? roleBefore ?? (known ? 'member' : 'organization_admin'));
  return organization;
}

function joinTeam(
  { database }: Services<'database'>,
  person: Person,
  orgId: string,
  wanted: NonNullable<PersonInput['team']>,
): Team {
  const known = [...database.teams.values()].find((team) => team.orgId === orgId && team.name === wanted.name);
  const team = known ?? newTeam(database, { orgId, name: wanted.name });
  const roleBefore = team.members.get(person._id);
  team.members.set(person._id, wanted.role ?? roleBefore ?? (known ? 'member' : 'admin'));
  return team;
}

function locationFor(person: Person, organization?: Organization, team?: Team): DocumentLocation {
  if (organization && team) return { type: 'ORGANIZATION_TEAM', orgId: organization._id, teamId: team._id };
  if (organization) return { type: 'ORGANIZATION', orgId: organization._id };
  return { type: 'PERSONAL', personId: person._id };
}

/** Adds test users. Existing users keep their data and get the new data as well. */
export function addPeople(service: Services<'database' | 'storage'>, wanted: PersonInput) {
  if (!wanted.email) fail('invalid_input', 'Give at least an email.');
  const { email, name = email.split('@')[0], organization, team, documents = 0, createdAt, ...rest } = wanted;
  const person =
    service.database.personByEmail(email) ??
    newPerson(service.database, {
      hasShownMobileFreeToolsBanner: true,
      hasInformedMyDocumentUpload: true,
      about: 'Added since the service started',
      ...rest,
      email,
      name,
      createdAt: createdAt ? Date.parse(createdAt) : Date.now(),
    });
  const joined = organization && joinOrganization(service, person, organization);
  if (team && !joined) fail('invalid_input', 'A team needs its organization.');
  const location = locationFor(person, joined, team && joined && joinTeam(service, person, joined._id, team));
  const names =
    typeof documents === 'number'
      ? Array.from({ length: documents }, (_, index) => `Document ${String(index + 1).padStart(4, '0')}.pdf`)
      : documents;
  const added = names.map((title, index) =>
    addSampleDocument(service, person, title, location, { openedBefore: index * 60_000 }),
  );
  return {
    _id: person._id,
    name: person.name,
    email: person.email,
    password: person.password,
    orgId: joined?._id,
    orgUrl: joined?.url,
    documentIds: added.slice(0, 100).map(({ _id }) => _id),
  };
}
