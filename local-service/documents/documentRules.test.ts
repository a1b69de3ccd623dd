/*
 * Compares three statements of the same rules for each case: the actions listed in the case, those
 * that the service accepts and those that the app offers. Every case creates a new person, sends
 * real requests for documents set up to match the case, and then asks `permissionsOfDocument`
 * about the record that the service returns. The service is shared by all the cases.
 */
import { permissionsOfDocument } from '@/documents/documentPermissions';
import { documentRuleCases } from '@/documents/testing/documentRuleCases';
import type { DocumentData } from '@/state/records';
import { newPerson } from '../database/newRecords';
import { addDocumentFor } from '../testing/addDocumentFor';
import { type TestApp, TestService } from '../testing/TestApp';

let running: TestService;

beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

/**
 * The keys are also the names of the permissions. Arrays are compared in order, so `may` in the
 * cases must follow the order of these keys.
 */
const requests = {
  RENAME: 'mutation ($id: ID!) { renameDocument(input: { documentId: $id, newDocumentName: "A.pdf" }) { statusCode } }',
  MOVE: `mutation ($id: ID!, $own: ID!) {
    moveDocuments(input: { documentIds: [$id], destinationId: $own, destinationType: PERSONAL }) { statusCode }
  }`,
  REMOVE: 'mutation ($id: ID!) { deleteDocument(input: { documentId: $id }) { statusCode } }',
};

const read = 'query ($id: ID!) { document(documentId: $id) { documentType ownerId roleOfDocument isShared } }';

const recordOf = async (app: TestApp, id: string) => (await app.get<{ document: DocumentData }>(read, { id })).document;

test.each(documentRuleCases)(
  'allows what the app offers ($ownerType $role $zuravaRole $teamRole, shared: $isShared)',
  async (given) => {
    const { database } = running.service;
    // The generated id keeps the address unique, since people of earlier cases stay in the
    // database.
    const person = newPerson(database, { name: 'Asker', email: `${database.newId()}@rules.example` });
    const app = await running.signIn(person.email);

    const allowed: string[] = [];
    for (const [right, request] of Object.entries(requests)) {
      // Each request gets its own document, because a successful move or deletion would change the
      // conditions for the next one.
      const id = addDocumentFor(running, person, given);
      // Only the MOVE mutation declares `$own`, so the other requests don't send it.
      const { errors } = await app.request(request, { id, ...(right === 'MOVE' && { own: app.id }) });
      if (!errors) allowed.push(right);
    }
    expect(allowed).toEqual(given.may);

    // The app must offer exactly the actions that the service allows.
    const record = await recordOf(app, addDocumentFor(running, person, given));
    const offered = permissionsOfDocument(record, {
      userId: app.id,
      roleInOrganization: given.zuravaRole,
      roleInTeam: given.teamRole,
    });
    // Filtering the keys keeps their order and ignores permissions that have no request here.
    expect(Object.keys(requests).filter((right) => offered.some((permission) => permission === right))).toEqual(
      allowed,
    );
  },
);
