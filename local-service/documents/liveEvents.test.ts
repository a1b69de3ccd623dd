/*
 * Checks which live events reach which users when documents are shared, moved or deleted, and that
 * nobody can follow another user's events. Three signed-in apps share one service, and changes
 * made by one test remain for the next, so the tests work on different documents. Each test
 * subscribes first, then sends a mutation and waits for the arrays of received events to fill.
 */
import { type TestApp, TestService, waitFor } from '../testing/TestApp';

let running: TestService;
let maya: TestApp;
let daniel: TestApp;
let clara: TestApp;

beforeAll(async () => {
  running = await TestService.start();
  maya = await running.signIn('maya.lindqvist@fernhill.example');
  daniel = await running.signIn('daniel.okafor@harborpine.example');
  clara = await running.signIn('clara.jensen@harborpine.example');
});
afterAll(async () => {
  // The apps are closed before the service that they are connected to.
  for (const app of [maya, daniel, clara]) await app.close();
  await running.service.close();
});

type ListChange = {
  updateDocumentList: { type: string; document: { name: string; roleOfDocument: string; isShared: boolean } };
};
/**
 * Both helpers subscribe with the app's own user id, since the service refuses the id of somebody
 * else, as the last test shows.
 */
const followList = (app: TestApp) =>
  app.subscribe<ListChange>(
    `subscription ($input: UpdateDocumentListInput!) {
      updateDocumentList(input: $input) { type statusCode document { name roleOfDocument isShared } }
    }`,
    { input: { clientId: app.id } },
  );
const followRemovals = (app: TestApp) =>
  app.subscribe<{ deleteOriginalDocument: { type: string; documentList: { documentId: string }[] } }>(
    'subscription ($id: ID!) { deleteOriginalDocument(clientId: $id) { type documentList { documentId documentFolder } } }',
    { id: app.id },
  );

test('sends live updates about a share only to the invited user', async () => {
  const document = running.documentNamed('Apartment Lease 2026.pdf');
  // All subscriptions must be ready before the mutation, or its events could be missed. The
  // owner's list is followed only to prove that it stays silent.
  const [heard, ofOwner, notices, removals] = await Promise.all([
    followList(daniel),
    followList(maya),
    daniel.subscribe<{ newNotification: { actionType: number } }>(
      'subscription ($input: NewNotificationInput!) { newNotification(input: $input) { actionType actor { name } } }',
      { input: { userId: daniel.id } },
    ),
    followRemovals(daniel),
  ]);
  const share = 'mutation ($input: ShareDocumentInput!) { shareDocument(input: $input) { statusCode } }';
  const input = { documentId: document._id, emails: ['daniel.okafor@harborpine.example'], role: 'VIEWER' };
  await maya.get(share, { input });

  // The array is empty until the event arrives, so the optional chaining lets `waitFor` try again
  // instead of throwing.
  const event = await waitFor(() => heard[0]?.updateDocumentList);
  // Types are compared literally. Those of document events begin with "subcription", that of the
  // folder event below with "subscription".
  expect(event).toMatchObject({
    type: 'subcription_share',
    document: { name: 'Apartment Lease 2026.pdf', roleOfDocument: 'VIEWER', isShared: true },
  });
  expect(await waitFor(() => notices[0]?.newNotification)).toMatchObject({
    actionType: 2,
    actor: { name: 'Maya Lindqvist' },
  });

  await maya.get(
    'mutation ($input: RemoveDocumentPermissionInput!) { removeDocumentPermission(input: $input) { statusCode } }',
    { input: { documentId: document._id, email: 'daniel.okafor@harborpine.example' } },
  );
  expect(await waitFor(() => removals[0]?.deleteOriginalDocument)).toMatchObject({
    type: 'subcription_remove_share',
    documentList: [{ documentId: document._id }],
  });
  // Checked at the end, when both of Daniel's events have arrived, so that an event wrongly sent
  // to the owner has had time to appear.
  expect(ofOwner).toEqual([]);
});

test('updates both document lists when a document moves', async () => {
  const document = running.documentNamed('Notes for Monday.pdf');
  // The personal document already belongs to a workspace of the Zurava, so its own `orgId` serves
  // as the destination.
  const orgId = document.location.orgId;
  const [removals, additions, ofColleague] = await Promise.all([
    followRemovals(clara),
    followList(clara),
    followList(daniel),
  ]);
  await clara.get('mutation ($input: MoveDocumentsInput!) { moveDocuments(input: $input) { statusCode } }', {
    input: { documentIds: [document._id], destinationId: orgId, destinationType: 'ORGANIZATION' },
  });
  // A move reaches the owner as two events, a removal from the old list and an addition to the new
  // one.
  expect((await waitFor(() => removals[0])).deleteOriginalDocument.type).toBe('subcription_remove_document_personal');
  expect((await waitFor(() => additions[0])).updateDocumentList.document.roleOfDocument).toBe('OWNER');
  // The colleague receives the same document with a different role, because each recipient gets a
  // view of their own.
  expect((await waitFor(() => ofColleague[0])).updateDocumentList).toMatchObject({
    type: 'subcription_upload_document_organization',
    document: { roleOfDocument: 'EDITOR' },
  });
});

test('sends the removal of all documents in a deleted folder', async () => {
  const [folder] = [...running.service.database.folders.values()].filter(({ ownerId }) => ownerId === maya.id);
  // Collected before the deletion, while the documents can still be found by their folder.
  const content = [...running.service.database.documents.values()].filter(({ folderId }) => folderId === folder._id);
  const changes = await maya.subscribe<{ updateFolderSubscription: { subscriptionEvent: string } }>(
    `subscription ($input: UpdateFolderSubscriptionInput!) {
      updateFolderSubscription(input: $input) { subscriptionEvent folder { _id } }
    }`,
    { input: { userId: maya.id } },
  );
  const removals = await followRemovals(maya);
  await maya.get('mutation ($id: ID!) { deleteFolder(folderId: $id) }', { id: folder._id });
  expect((await waitFor(() => changes[0])).updateFolderSubscription.subscriptionEvent).toBe(
    'subscription_delete_folder',
  );
  // `toEqual` also compares the order, so the event must list the documents in the order of the
  // database.
  expect((await waitFor(() => removals[0])).deleteOriginalDocument.documentList).toEqual(
    content.map(({ _id }) => ({ documentId: _id, documentFolder: folder._id })),
  );
});

test('rejects a subscription to the events of another user', async () => {
  const heard = await daniel.subscribe('subscription ($id: ID!) { deleteOriginalDocument(clientId: $id) { type } }', {
    id: maya.id,
  });
  // Waiting for the logged refusal gives the empty array below its meaning. Without it, the test
  // would also pass if the service hadn't handled the subscription yet.
  await waitFor(() =>
    running.service.faults.logAfter(0).find(({ kind, status }) => kind === 'subscription' && status === 403),
  );
  expect(heard).toEqual([]);
});
