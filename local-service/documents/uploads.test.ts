/*
 * Sends uploads over HTTP to a running service, as one signed-in user, and checks both the answers
 * and the service's database. GraphQL uploads go through `send`, REST uploads through `post`. The
 * tests share one service, and documents and roles from earlier tests remain, so they compare with
 * a state taken beforehand or look only at what they created.
 */
import { type TestApp, TestService } from '../testing/TestApp';

let running: TestService;
let clara: TestApp;
beforeAll(async () => {
  running = await TestService.start();
  clara = await running.signIn('clara.jensen@harborpine.example');
});
afterAll(() => running.service.close());

/**
 * Contains what careless form parsing would damage: a two-byte letter, a zero byte, and `\r\n--`,
 * which is how a multipart boundary begins. With 7 bytes per repetition and 9 in front, the file
 * has 350,009 bytes.
 */
const content = `%PDF-1.7 ${'ä\u0000\r\n--'.repeat(50_000)}`;
const pdf = () => new File([content], 'Größe – Résumé.pdf', { type: 'application/pdf' });
/** The beginning of a JPEG file, up to its size. */
const jpeg = (width: number, height: number, marker = '') =>
  new File(
    [
      Buffer.from(`ffd8${marker}ffe000040000ffffc0000b08`, 'hex'),
      Buffer.from(Uint16Array.of(height, width).buffer).swap16(),
    ],
    'thumbnail.jpg',
    { type: 'image/jpeg' },
  );
/**
 * 28,000 pixels, far below the 4,000,000 that `isPreview` accepts.
 */
const thumbnail = () => jpeg(140, 200);

/**
 * Pairs instead of an object keep the order of the parts. `fetch` derives the content type and its
 * boundary from the form.
 */
const post = (path: string, fields: [string, string | File][]) => {
  const body = new FormData();
  for (const [name, value] of fields) body.append(name, value);
  return fetch(running.url + path, { method: 'POST', headers: clara.headers, body });
};

/**
 * Follows the GraphQL multipart convention: files are `null` in the variables, and `map` says
 * which part fills which place. Part 0 becomes the thumbnail, part 1 the document. `map` has to
 * precede the files.
 */
const send = (query: string, variables: object, document: string | File, picture = thumbnail()) =>
  post('/graphql', [
    [
      'operations',
      JSON.stringify({
        query,
        variables: {
          ...variables,
          files: [
            { type: 'thumbnail', file: null },
            { type: 'document', file: null },
          ],
        },
      }),
    ],
    ['map', JSON.stringify({ 0: ['variables.files.0.file'], 1: ['variables.files.1.file'] })],
    ['0', picture],
    ['1', document],
  ]);

/**
 * The organization is taken from a document that already belongs to it.
 */
const uploadToOrganization = (document: string | File, isNotify = false, picture = thumbnail()) =>
  send(
    `mutation ($orgId: ID!, $files: [Upload]!, $isNotify: Boolean) {
      uploadDocumentToOrganization(orgId: $orgId, files: $files, isNotify: $isNotify) { name signedUrl thumbnail }
    }`,
    { isNotify, orgId: running.documentNamed('Fire Safety Report.pdf').location.orgId },
    document,
    picture,
  );

/** Names of the people who get notifications while the action runs. */
async function notifiedBy(action: () => Promise<unknown>) {
  const { notifications, people } = running.service.database;
  // Copies the ids, since the map itself grows during the action. The names come back in the order
  // in which the notifications were added, and a person notified twice would appear twice.
  const before = new Set(notifications.keys());
  await action();
  return [...notifications.values()]
    .filter(({ _id }) => !before.has(_id))
    .map(({ personId }) => people.get(personId)?.name);
}

test('stores a GraphQL upload unchanged with its thumbnail, and notifies members on request', async () => {
  // Declared outside because `notifiedBy` returns only the names.
  let document = { name: '', signedUrl: '', thumbnail: '' };
  const notified = await notifiedBy(async () => {
    const { data } = await (await uploadToOrganization(pdf(), true)).json();
    document = data.uploadDocumentToOrganization;
  });
  expect(document.name).toBe('Größe – Résumé.pdf');
  expect(await (await fetch(document.signedUrl)).text()).toBe(content);
  expect((await fetch(`${running.url}/storage/resources/${document.thumbnail}`)).status).toBe(200);
  // Clara isn't in the list, as she is the one who uploads.
  expect(notified).toEqual(['Tomás Herrera', 'Ingrid Solberg', 'Daniel Okafor']);
});

test('notifies the members of a team of every upload', async () => {
  const team = [...running.service.database.teams.values()].find(({ members }) => members.has(clara.id));
  const mutation =
    'mutation ($teamId: ID!, $files: [Upload]!) { uploadDocumentToOrgTeam(teamId: $teamId, files: $files) { name } }';
  // No `isNotify` is sent here, unlike in the upload to the organization.
  const notified = await notifiedBy(() => send(mutation, { teamId: team?._id }, pdf()));
  expect(notified).toEqual(['Ingrid Solberg', 'Daniel Okafor']);
});

test.each<[string, string | File]>([
  ['text instead of a file', '[object Object]'],
  ['a file without PDF content', new File(['<html>'], 'a.pdf', { type: 'application/pdf' })],
])('rejects %s as a document', async (_what, part) => {
  jest.spyOn(console, 'warn').mockImplementation();
  // GraphQL reports the failure in the body, so the test looks there and not at the status.
  expect((await (await uploadToOrganization(part)).json()).errors).toHaveLength(1);
});

test('creates no document if the thumbnail is rejected', async () => {
  const before = running.service.database.documents.size;
  // The bytes contradict the declared type, so `readFile` throws before the valid PDF is stored.
  const noPicture = new File(['<html>'], 'thumbnail.jpg', { type: 'image/jpeg' });
  expect((await (await uploadToOrganization(pdf(), false, noPicture)).json()).errors).toHaveLength(1);
  expect(running.service.database.documents.size).toBe(before);
});

// Unlike the HTML above, these match their declared type and pass `readFile`. `isPreview` then
// turns them down, and the document is created without a thumbnail. The large image has
// 144,000,000 pixels in a file of a few bytes. The marker `ffd0` checks that the search for the
// size doesn't take the bytes after it for a length.
test.each([
  ['an SVG image', new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'thumbnail.svg', { type: 'image/svg+xml' })],
  ['an image that takes seconds to decode', jpeg(12_000, 12_000)],
  ['such an image with a marker that has no length', jpeg(12_000, 12_000, 'ffd0')],
])('ignores %s as a thumbnail', async (_what, drawing) => {
  const { data } = await (await uploadToOrganization(pdf(), false, drawing)).json();
  expect(data.uploadDocumentToOrganization.thumbnail).toBe('');
});

test('lets editors replace the thumbnail of a document, but not viewers', async () => {
  const document = running.documentNamed('Exhibition Catalogue – Proofs.pdf');
  const replace = async (role: 'VIEWER' | 'EDITOR') => {
    document.sharees.set('clara.jensen@harborpine.example', role);
    return (
      await post('/document/upload-thumbnail', [
        ['documentId', document._id],
        ['thumbnailFile', thumbnail()],
      ])
    ).status;
  };
  // Array elements are evaluated from left to right, so the viewer's request is answered before
  // the role changes.
  expect([await replace('VIEWER'), await replace('EDITOR')]).toEqual([403, 200]);
});

/**
 * Registers a cloud file without sending its content. By default it names no other user's drive,
 * which the service accepts.
 */
const register = (remoteEmail?: string, remoteId = 'drive-1') =>
  clara.request<{ createDocuments: { documents: { _id: string }[] } }>(
    `mutation ($input: CreateDocumentsInput!) { createDocuments(input: $input) { documents { _id } } }`,
    {
      input: {
        documents: [{ name: 'Plan.pdf', remoteId, remoteEmail, service: 'google', mimeType: 'application/pdf' }],
      },
    },
  );

// The rows hold functions because Jest builds the table before `beforeAll` has set `running` and
// `clara`.
test.each([
  ['in the drive of another user', () => register('maya.lindqvist@fernhill.example')],
  [
    'in the storage, which could give former members access to it',
    () => register('', running.documentNamed('Fire Safety Report.pdf').remoteId),
  ],
])('rejects the registration of a file %s', async (_where, ask) => {
  const { errors } = await ask();
  expect(errors?.[0].extensions.code).toBe('forbidden_resource');
});

test('replaces a cloud document with an upload only once', async () => {
  const { createDocuments } = (await register()).data;
  const [{ _id }] = createDocuments.documents;
  const store = async () => {
    const answer = await post('/document/upload', [
      ['clientId', clara.id],
      ['files', pdf()],
      ['thumbnails', thumbnail()],
      ['documentId', _id],
    ]);
    // The route answers with an array, even for a single file.
    return (await answer.json())[0].document;
  };
  const { remoteId, ...document } = await store();
  // The document keeps its id and its registered name, although the uploaded file is called
  // differently. Only its content moves to the storage.
  expect(document).toMatchObject({ _id, name: 'Plan.pdf', service: 's3' });
  // A second upload of the same cloud file must not replace the first, which could contain newer page changes.
  expect((await store()).remoteId).toBe(remoteId);
});
