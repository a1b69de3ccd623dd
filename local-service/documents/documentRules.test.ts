import { permissionsOfDocument } from '@/documents/documentPermissions';
import { type DocumentRuleCase, documentRuleCases } from '@/documents/documentRuleCases';
import type { DocumentData } from '@/state/records';
import { type TestApp, TestService } from '../testing/TestApp';
import { newDocument, newPerson } from '../world/newRecords';
import type { Organization, Person, Place, Team } from '../world/records';

let running: TestService;
let owner: Person;

beforeAll(async () => {
  running = await TestService.start();
  owner = newPerson(running.service.world, { name: 'Owner', email: 'owner@rules.example' });
});
afterAll(() => running.service.close());

/** A Zurava with one team, and the person in them as the case says. */
function addWorkspace(person: Person, { zuravaRole, teamRole }: Partial<DocumentRuleCase>) {
  const { world } = running.service;
  const [harbor] = world.organizations.values();
  const organization: Organization = { ...harbor, _id: world.newId(), members: new Map([[owner._id, 'member']]) };
  const team: Team = {
    _id: world.newId(),
    orgId: organization._id,
    name: 'Team',
    avatarRemoteId: '',
    members: new Map([[owner._id, 'member']]),
  };
  if (zuravaRole) organization.members.set(person._id, zuravaRole);
  if (teamRole) team.members.set(person._id, teamRole);
  world.organizations.set(organization._id, organization);
  world.teams.set(team._id, team);
  return { orgId: organization._id, teamId: team._id };
}

function addDocument(person: Person, { ownerType, isShared, role, ...roles }: DocumentRuleCase) {
  // What is shared lies elsewhere than where the person stands.
  const { orgId, teamId } = addWorkspace(person, isShared ? {} : roles);
  const ownerId = role === 'OWNER' ? person._id : owner._id;
  const places: Record<DocumentRuleCase['ownerType'], Place> = {
    PERSONAL: { type: 'PERSONAL', personId: ownerId },
    ORGANIZATION: { type: 'ORGANIZATION', orgId },
    ORGANIZATION_TEAM: { type: 'ORGANIZATION_TEAM', orgId, teamId },
  };
  const document = newDocument(running.service.world, {
    name: 'Plan.pdf',
    ownerId,
    place: places[ownerType],
    remoteId: 'plan',
  });
  if (isShared && role && role !== 'OWNER') document.sharees.set(person.email, role);
  return document._id;
}

const requests = {
  RENAME: 'mutation ($id: ID!) { renameDocument(input: { documentId: $id, newDocumentName: "A.pdf" }) { statusCode } }',
  MOVE: `mutation ($id: ID!, $own: ID!) {
    moveDocuments(input: { documentIds: [$id], destinationId: $own, destinationType: PERSONAL }) { statusCode }
  }`,
  REMOVE: 'mutation ($id: ID!) { deleteDocument(input: { documentId: $id }) { statusCode } }',
};

const read = 'query ($id: ID!) { document(documentId: $id) { documentType ownerId roleOfDocument isShared } }';

const recordOf = async (app: TestApp, id: string) => (await app.get<{ document: DocumentData }>(read, { id })).document;

test.each(documentRuleCases)('$ownerType $role $zuravaRole $teamRole, shared: $isShared', async (given) => {
  const { world } = running.service;
  const person = newPerson(world, { name: 'Asker', email: `${world.newId()}@rules.example` });
  const app = await running.signIn(person.email);

  const allowed: string[] = [];
  for (const [right, request] of Object.entries(requests)) {
    const id = addDocument(person, given);
    const { errors } = await app.ask(request, { id, ...(right === 'MOVE' && { own: app.id }) });
    if (!errors) allowed.push(right);
  }
  expect(allowed).toEqual(given.may);

  // By the record that the service sends, the app offers just that.
  const record = await recordOf(app, addDocument(person, given));
  const offered = permissionsOfDocument(record, {
    userId: app.id,
    roleInOrganization: given.zuravaRole,
    roleInTeam: given.teamRole,
  });
  expect(Object.keys(requests).filter((right) => offered.some((permission) => permission === right))).toEqual(allowed);
});
