import type { DocumentRuleCase } from '@/documents/testing/documentRuleCases';
import { newDocument, newPerson } from '../database/newRecords';
import type { DocumentLocation, Organization, Person, Team } from '../database/records';
import type { TestService } from './TestApp';

type Standing = Omit<DocumentRuleCase, 'may'>;

const ownerOf = ({ service: { database } }: TestService) =>
  database.personByEmail('owner@rules.example') ?? newPerson(database, { name: 'Owner', email: 'owner@rules.example' });

/** Creates a Zurava with one team, and adds the person with the roles of the test case. */
function addWorkspace(running: TestService, person: Person, { zuravaRole, teamRole }: Partial<Standing>) {
  const { database } = running.service;
  const owner = ownerOf(running);
  const [harbor] = database.organizations.values();
  const organization: Organization = { ...harbor, _id: database.newId(), members: new Map([[owner._id, 'member']]) };
  const team: Team = {
    _id: database.newId(),
    orgId: organization._id,
    name: 'Team',
    avatarRemoteId: '',
    members: new Map([[owner._id, 'member']]),
  };
  if (zuravaRole) organization.members.set(person._id, zuravaRole);
  if (teamRole) team.members.set(person._id, teamRole);
  database.organizations.set(organization._id, organization);
  database.teams.set(team._id, team);
  return { orgId: organization._id, teamId: team._id };
}

/** Creates a document to which the person has the access described by the test case. */
export function addDocumentFor(running: TestService, person: Person, given: Standing) {
  const { ownerType, isShared, role, ...roles } = given;
  // Shared documents are in a Zurava that the person doesn't belong to.
  const { orgId, teamId } = addWorkspace(running, person, isShared ? {} : roles);
  const ownerId = role === 'OWNER' ? person._id : ownerOf(running)._id;
  const locations: Record<Standing['ownerType'], DocumentLocation> = {
    PERSONAL: { type: 'PERSONAL', personId: ownerId },
    ORGANIZATION: { type: 'ORGANIZATION', orgId },
    ORGANIZATION_TEAM: { type: 'ORGANIZATION_TEAM', orgId, teamId },
  };
  const document = newDocument(running.service.database, {
    name: 'Plan.pdf',
    ownerId,
    location: locations[ownerType],
    remoteId: 'plan',
  });
  if (isShared && role && role !== 'OWNER') document.sharees.set(person.email, role);
  return document._id;
}
