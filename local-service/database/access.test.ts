/*
 * Checks through GraphQL requests who may do what with a document, and what ends their access. One
 * service runs for all tests, and each person in the table below is signed in once, so changes
 * made by one test remain visible to the next. The order matters: the last test deletes the
 * document that the table of operations works on. Some states are set up directly in the service's
 * in-memory records instead of by requests.
 */
import { type TestApp, TestService, waitFor } from '../testing/TestApp';
import type { GrantedRole } from './records';

/**
 * The names describe the roles for the document that `beforeAll` picks. In other documents the
 * same people have different roles.
 */
const people = {
  owner: 'maya.lindqvist@fernhill.example',
  sharer: 'tomas.herrera@harborpine.example',
  editor: 'ingrid.solberg@harborpine.example',
  viewer: 'daniel.okafor@harborpine.example',
  spectator: 'sofia.castell@castell.example',
  stranger: 'walter.brandt@mailbox.example',
};
type Name = keyof typeof people;

let running: TestService;
const apps = {} as Record<Name, TestApp>;
let documentId: string;

beforeAll(async () => {
  running = await TestService.start();
  for (const [name, email] of Object.entries(people)) apps[name as Name] = await running.signIn(email);
  // Kept as an id, because one of the operations renames the document.
  documentId = running.documentNamed('Exhibition Catalogue – Proofs.pdf')._id;
});
afterAll(() => running.service.close());

const role = 'role: VIEWER, documentId: $id';
/**
 * Each row has a description, a query and the people who may run it besides the owner. They must
 * be in the order of `people`, because the results are compared as a list.
 */
const operations: [string, string, Name[]][] = [
  ['read', 'query ($id: ID!) { document(documentId: $id) { _id } }', ['sharer', 'editor', 'viewer', 'spectator']],
  [
    'read annotations',
    'query ($id: ID!) { getAnnotations(documentId: $id) { xfdf } }',
    ['sharer', 'editor', 'viewer', 'spectator'],
  ],
  [
    'upload an image',
    'query ($id: ID!) { getPresignedUrlForDocumentImage(input: { documentId: $id, mimeType: "image/png" }) { remoteId } }',
    ['sharer', 'editor', 'viewer'],
  ],
  [
    'rename',
    'mutation ($id: ID!) { renameDocument(input: { documentId: $id, newDocumentName: "A.pdf" }) { statusCode } }',
    ['sharer'],
  ],
  [
    'invite',
    `mutation ($id: ID!) { shareDocument(input: { ${role}, emails: ["new@mailbox.example"] }) { statusCode } }`,
    ['sharer'],
  ],
  [
    'change the link settings',
    'mutation ($id: ID!) { updateShareSetting(input: { linkType: INVITED, permission: VIEWER, documentId: $id }) { linkType } }',
    ['sharer'],
  ],
  [
    'move',
    `mutation ($id: ID!, $own: ID!) {
      moveDocuments(input: { documentIds: [$id], destinationId: $own, destinationType: PERSONAL }) { statusCode }
    }`,
    [],
  ],
];

test.each(operations)('allows only certain roles to %s', async (_what, query, allowed) => {
  const answers = await Promise.all(
    Object.entries(apps).map(async ([name, app]) => {
      // Only the move uses `$own`. Everybody tries to move the document to their own space, so the
      // destination differs per person.
      const { errors } = await app.request(query, { id: documentId, ...(query.includes('$own') && { own: app.id }) });
      // `flat` drops the empty lists, which leaves the names of those whose request had no errors.
      return errors ? [] : [name];
    }),
  );
  expect(answers.flat()).toEqual(['owner', ...allowed]);
});

test.each<[string, boolean]>([
  ['an uninvited user', true],
  ['a signed-out user', false],
])('lets %s open a document as a guest while its link is public', async (_who, hasAccount) => {
  const app = hasAccount ? apps.stranger : running.visitor();
  const document = running.documentNamed('House Rules, Shared Studio.pdf');
  const read = 'query ($id: ID!) { document(documentId: $id) { roleOfDocument signedUrl } }';
  const seen = await app.get<{ document: { roleOfDocument: string; signedUrl: string } }>(read, { id: document._id });
  // `GUEST` is the last resort of `documentRole`: it applies only if neither ownership, membership
  // nor an invitation gives a role.
  expect(seen.document.roleOfDocument).toBe('GUEST');
  expect((await fetch(seen.document.signedUrl)).status).toBe(200);

  document.link = { linkType: 'INVITED', permission: 'VIEWER' };
  expect((await app.request(read, { id: document._id })).errors?.[0].extensions.code).toBe('forbidden_resource');
  // The URL that worked a moment ago is refused now, so access has to be checked at the download
  // too, not just when the URL is handed out.
  expect((await fetch(seen.document.signedUrl)).status).toBe(403);
  // Makes the document public again for the next row, which starts with the same document.
  document.link.linkType = 'ANYONE';
});

test('treats managers of a Zurava as sharers and members as editors by default', async () => {
  const document = running.documentNamed('Boathouse Café – Concept.pdf');
  // Gives undefined for people who can't see the document, since `data.document` is null for them.
  const seenBy = async (name: Name) => {
    const { data } = await apps[name].request<{ document: { roleOfDocument: GrantedRole } | null }>(
      'query ($id: ID!) { document(documentId: $id) { roleOfDocument } }',
      { id: document._id },
    );
    return data.document?.roleOfDocument;
  };
  // Here `sharer` manages the Zurava, `viewer` is a plain member without a role of their own in
  // the document, and `spectator` has no access.
  expect(await Promise.all((['sharer', 'viewer', 'spectator'] as const).map(seenBy))).toEqual([
    'SHARER',
    'EDITOR',
    undefined,
  ]);
  await apps.sharer.get(
    'mutation ($input: UpdateDocumentPermissionInput!) { updateDocumentPermission(input: $input) { statusCode } }',
    { input: { documentId: document._id, email: people.viewer, role: 'SPECTATOR' } },
  );
  // The new role must replace the member's default. Stored as an invitation, it would have no
  // effect, because `ownRole` takes the stronger of the two and `EDITOR` beats `SPECTATOR`.
  expect(await seenBy('viewer')).toBe('SPECTATOR');
});

test('ends access by membership and by link when a document leaves its Zurava, but keeps invited users', async () => {
  const document = running.documentNamed('Tender Documents School Extension.pdf');
  const { _id: id, location } = document;
  const folder = [...running.service.database.folders.values()].find(({ name }) => name === 'Contracts');
  // Sets up four ways of access: `sharer` manages the Zurava, `viewer` is a member with a lowered
  // role, `spectator` is invited, and `stranger` has nothing but the link.
  document.link = { linkType: 'ANYONE', permission: 'EDITOR' };
  document.sharees.set(people.spectator, 'EDITOR');
  document.memberRoles.set(apps.viewer.id, 'SPECTATOR');
  const socket = await apps.viewer.connect();
  await socket.emitWithAck('connection', { roomId: id });
  const announced: unknown[] = [];
  // Registered before the first move, so that events from both moves are recorded.
  socket.on(`updatePermission-${id}`, (payload) => announced.push(payload));
  const names = ['sharer', 'viewer', 'spectator', 'stranger'] as const;
  const roles = () =>
    Promise.all(
      names.map(async (name) => {
        const read = 'query ($id: ID!) { document(documentId: $id) { roleOfDocument } }';
        const { data } = await apps[name].request<{ document: { roleOfDocument: string } | null }>(read, { id });
        return data.document?.roleOfDocument;
      }),
    );

  await apps.sharer.get(
    'mutation ($id: ID!, $to: ID!) { moveDocumentsToFolder(input: { documentIds: [$id], folderId: $to }) { statusCode } }',
    { id, to: folder?._id },
  );
  // Moving the document into this folder changes nobody's role, so no event may be sent either.
  expect(await roles()).toEqual(['SHARER', 'SPECTATOR', 'EDITOR', 'GUEST']);
  expect(announced).toEqual([]);
  const move = `mutation ($id: ID!, $to: ID!) {
    moveDocuments(input: { documentIds: [$id], destinationId: $to, destinationType: PERSONAL }) { statusCode }
  }`;
  await apps.sharer.get(move, { id, to: location.orgId });
  // The sharer who moved the document owns it now. The member and the guest lose access, and only
  // the invitation survives.
  expect(await roles()).toEqual(['OWNER', undefined, 'EDITOR', undefined]);
  // The event arrives over the socket, independently of the response to the request, and may come
  // later.
  await waitFor(() => announced.length > 0);
  await apps.viewer.close();
});

test('lowers the role of a sharer only if the owner changes it, not by an invitation', async () => {
  const document = running.documentNamed('Summer House Renovation.pdf');
  document.sharees.set(people.editor, 'SHARER');
  const invite = `mutation ($id: ID!, $email: String!) {
    shareDocument(input: { documentId: $id, emails: [$email], role: SPECTATOR }) { statusCode }
  }`;
  const lower = `mutation ($id: ID!, $email: String!) {
    updateDocumentPermission(input: { documentId: $id, email: $email, role: SPECTATOR }) { statusCode }
  }`;
  const asked = { id: document._id, email: people.editor };
  expect((await apps.sharer.request(lower, asked)).errors?.[0].extensions.code).toBe('no_permission');
  // Inviting somebody who already has a stronger role succeeds, but leaves that role as it is.
  await apps.owner.get(invite, asked);
  expect(document.sharees.get(people.editor)).toBe('SHARER');
  // The same person and role as in the invitation, but this mutation does lower the role.
  await apps.owner.get(lower, asked);
  expect(document.sharees.get(people.editor)).toBe('SPECTATOR');
});

test('removes only the access if an invited user deletes a document', async () => {
  const remove = 'mutation ($id: ID!) { deleteDocument(input: { documentId: $id }) { statusCode } }';
  const read = 'query ($id: ID!) { document(documentId: $id) { _id } }';
  await apps.editor.get(remove, { id: documentId });
  // `forbidden_resource` rather than `document_has_been_deleted` shows that the document itself
  // still exists.
  expect((await apps.editor.request(read, { id: documentId })).errors?.[0].extensions.code).toBe('forbidden_resource');
  await apps.owner.get(read, { id: documentId });
  await apps.owner.get(remove, { id: documentId });
  // After the owner's deletion, the code tells a deleted document from one that never existed.
  expect((await apps.owner.request(read, { id: documentId })).errors?.[0].extensions.code).toBe(
    'document_has_been_deleted',
  );
});
