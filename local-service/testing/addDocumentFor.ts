import type { DocumentRuleCase } from '@/documents/testing/documentRuleCases';
import { newDocument, newPerson } from '../database/newRecords';
import type { DocumentLocation, Organization, Person, Team } from '../database/records';
import type { TestService } from './TestApp';

type Standing = Omit<DocumentRuleCase, 'may'>;

const ownerOf = ({ service: { database } }: TestService) =>
  database.personByEmail('owner@rules.example') ?? newPerson(database, { name: 'Owner', email: 'owner@rules.example' });

/** A Zurava with one team, and the person in them as the case says. */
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

/** A document to which the person stands as the case says. */
export function addDocumentFor(running: TestService, person: Person, given: Standing) {
  const { ownerType, isShared, role, ...roles } = given;
  // What is shared lies elsewhere than where the person stands.
  const { orgId, teamId } = addWorkspace(running, person, isShared ? {} : roles);
  const ownerId = role === 'OWNER' ? person._id : ownerOf(running)._id;
  const places: Record<Standing['ownerType'], DocumentLocation> = {
    PERSONAL: { type: 'PERSONAL', personId: ownerId },
    ORGANIZATION: { type: 'ORGANIZATION', orgId },
    ORGANIZATION_TEAM: { type: 'ORGANIZATION_TEAM', orgId, teamId },
  };
  const document = newDocument(running.service.database, {
    name: 'Plan.pdf',
    ownerId,
    location: places[ownerType],
    remoteId: 'plan',
  });
  if (isShared && role && role !== 'OWNER') document.sharees.set(person.email, role);
  return document._id;
}
