/*
 * Tests the simulated cloud drives over HTTP, from the consent form through the token exchange to
 * the file calls. `consent` gets a code, `connect` trades one for a bearer header, and the tests
 * send that header with their requests. They all share one running service, so an uploaded or
 * changed file stays in its drive for later tests. Google and Dropbox have separate drives for the
 * same email, so changes in one don't show in the other.
 */
import { TestService } from '../testing/TestApp';
import type { Provider } from './CloudAccounts';

const email = 'maya.lindqvist@fernhill.example';
const driveScope = 'https://www.googleapis.com/auth/drive';
const app = { client_id: 'the-app' };
const offline = { access_type: 'offline', token_access_type: 'offline' };
let running: TestService;
beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

/**
 * With `manual`, fetch hands back the redirect itself instead of following it. `consent` needs
 * that, because the code is in the Location header.
 */
const post = (path: string, fields: Record<string, string>) =>
  fetch(`${running.url}${path}`, { method: 'POST', redirect: 'manual', body: new URLSearchParams(fields) });

/** Submits the consent page. */
async function consent(provider: Provider, fields: Record<string, string>) {
  const redirect_uri = `${running.url}/login`;
  // `fields` comes last, so a test can override the defaults, including the account.
  const answer = await post(`/${provider}/oauth2/authorize`, { ...app, redirect_uri, state: 's', email, ...fields });
  const code = new URL(answer.headers.get('location') ?? '').searchParams.get('code') ?? '';
  return { ...app, grant_type: 'authorization_code', code, redirect_uri };
}

async function connect(provider: Provider, scope = driveScope) {
  // `offline` holds the parameters of both providers, so the same object works for either.
  const exchange = await consent(provider, { scope, ...offline });
  const tokens = await (await post(`/${provider}/oauth2/token`, exchange)).json();
  return { Authorization: `Bearer ${tokens.access_token}` };
}

const renewal = (refresh_token: string) => ({ ...app, grant_type: 'refresh_token', refresh_token });

test('accepts a code only once, and tokens only for their provider and app', async () => {
  const status = async (provider: Provider, fields: Record<string, string>) =>
    (await post(`/${provider}/oauth2/token`, fields)).status;
  const exchange = await consent('google', { scope: driveScope, ...offline });
  // Redeeming deletes the code before the provider is compared. The failed attempt at Dropbox
  // therefore uses it up, and the right provider is refused afterwards.
  expect(await status('dropbox', exchange)).toBe(400);
  expect(await status('google', exchange)).toBe(400);

  // The first code is gone by now, so the refresh token needs a second consent.
  const again = await consent('google', { scope: driveScope, ...offline });
  const { refresh_token } = await (await post('/google/oauth2/token', again)).json();
  // Unlike a code, a refresh token is only looked up and not used up, so the same one serves for
  // all three requests.
  expect(await status('google', renewal(refresh_token))).toBe(200);
  expect(await status('google', { ...renewal(refresh_token), client_id: '' })).toBe(400);
  expect(await status('dropbox', renewal(refresh_token))).toBe(400);

  // Without the `offline` fields, the grant covers online access only.
  const online = await post('/google/oauth2/token', await consent('google', { scope: driveScope }));
  expect(await online.json()).not.toHaveProperty('refresh_token');
});

const types =
  "(mimeType='application/pdf' or mimeType contains 'image/' or mimeType='application/vnd.google-apps.folder')";
const fields = 'nextPageToken,files(id,name,mimeType)';

async function openDrive() {
  const headers = await connect('google');
  const files = `${running.url}/google/drive/v3/files`;
  const ask = (query: Record<string, string>) => fetch(`${files}?${new URLSearchParams(query)}`, { headers });
  const list = async (q: string, pageToken = '') =>
    (await ask({ q: `${q} and ${types}`, pageSize: '20', fields, pageToken })).json();
  // The two spaces before `and` are deliberate: the query pattern accepts one or more there.
  const root = await list("'me' in owners  and 'root' in parents");
  const shared = await list('sharedWithMe');
  // Searches only the first page of each listing and gives undefined for other names, which the
  // cast hides from the compiler. A file that a test looks up must be among the first 20 of its
  // listing.
  const idOf = (name: string) =>
    [...root.files, ...shared.files].find((file: { name: string }) => file.name === name)?.id as string;
  return { headers, files, ask, list, root, shared, idOf };
}

test('lists Google Drive files page by page, with only the requested fields', async () => {
  const { list, root, shared } = await openDrive();
  expect(Object.keys(root.files[0])).toEqual(['id', 'name', 'mimeType']);
  expect(root.files[0].name).toBe('Bank statements');
  // Notes.txt is at the top level of the drive, but text/plain matches none of the types in the
  // query.
  expect(root.files.map(({ name }: { name: string }) => name)).not.toContain('Notes.txt');
  // The seed has 24 shared entries at the top level: 2 folders and 22 files. The first page holds
  // 20, and its token is the next position as text.
  expect([shared.files.length, shared.nextPageToken]).toEqual([20, '20']);
  const first = await list(`'${root.files[0].id}' in parents`);
  const second = await list(`'${root.files[0].id}' in parents`, first.nextPageToken);
  // The folder holds 27 statements, 9 months in each of 3 years, so the second page has 7 and no
  // token.
  expect([first.files.length, second.files.length, second.nextPageToken]).toEqual([20, 7, undefined]);
});

test('rejects the requests that Google Drive rejects', async () => {
  const { headers, files, ask, idOf } = await openDrive();
  // Only the first match is replaced: `/google/drive/v3/files` becomes
  // `/google/upload/drive/v3/files`.
  const uploads = files.replace('/drive', '/upload/drive');
  const statement = idOf('Conference Programme.pdf');
  const write = (id: string, query: string, body: string, type = 'application/pdf') =>
    fetch(`${uploads}/${id}${query}`, { method: 'PATCH', headers: { ...headers, 'Content-Type': type }, body });
  const insert = (query: string, encoding: string, content: string, parents: string[] = []) => {
    const facts = JSON.stringify({ name: 'New.pdf', mimeType: 'application/pdf', parents });
    // If `encoding` is empty, a blank line directly follows the Content-Type and ends the headers,
    // so the part declares no transfer encoding.
    const part = `Content-Type: application/pdf\r\n${encoding}\r\n\r\n${content}`;
    const body = `\r\n--b\r\nContent-Type: application/json\r\n\r\n${facts}\r\n--b\r\n${part}\r\n--b--`;
    return fetch(`${uploads}${query}`, {
      method: 'POST',
      headers: { ...headers, 'Content-Type': 'multipart/mixed; boundary="b"' },
      body,
    });
  };
  const base64 = 'Content-Transfer-Encoding: base64';
  const pdf = Buffer.from('%PDF-new').toString('base64');
  const media = (name: string) => fetch(`${files}/${idOf(name)}?alt=media`, { headers });
  // Each request starts as soon as its row is evaluated, so they run concurrently, and no row may
  // depend on the result of another. Only one row is expected to change the existing file.
  const cases: [string, Promise<Response>, number][] = [
    ['another form of question', ask({ q: "name = 'x'" }), 400],
    ['an unknown folder', ask({ q: `'nowhere' in parents and ${types}` }), 404],
    ['the content of a folder', media('Bank statements'), 403],
    ['a file for others', media('Not for you.pdf'), 403],
    ['content without a way', write(statement, '', '%PDF-edited'), 400],
    ['content of another type', write(statement, '?uploadType=media', '%PDF-edited', 'image/png'), 400],
    ['content', write(statement, '?uploadType=media', '%PDF-edited'), 200],
    ['a new file without a way', insert('', base64, pdf), 400],
    ['a new file as plain text', insert('?uploadType=multipart', '', '%PDF-new'), 400],
    [
      'a new file in a folder to be read only',
      insert('?uploadType=multipart', base64, pdf, [idOf('Town archive')]),
      403,
    ],
    ['a new file', insert('?uploadType=multipart', base64, pdf, [idOf('Choir')]), 200],
  ];
  // Keeps the name beside the status, so that a failed comparison shows which case differs.
  const answers = await Promise.all(cases.map(async ([name, answer]) => [name, (await answer).status]));
  expect(answers).toEqual(cases.map(([name, , status]) => [name, status]));
  expect(await (await media('Conference Programme.pdf')).text()).toBe('%PDF-edited');
});

// The table is built before `beforeAll` runs, when `running` is still unset. It may therefore be
// used only inside the callbacks.
test.each([
  ['without the scope', 403, 'contacts', () => {}],
  ['with an expired token', 401, driveScope, () => running.service.cloudAccounts.expire('google', email, false)],
])('rejects Google Drive requests %s with status %i', async (_when, status, scope, happen) => {
  const headers = await connect('google', scope);
  // Must come after `connect`, because `expire` only affects tokens that have already been issued.
  happen();
  expect((await fetch(`${running.url}/google/drive/v3/files`, { headers })).status).toBe(status);
});

test('lists, uploads and overwrites Dropbox files as Dropbox does', async () => {
  const headers = await connect('dropbox', '');
  // An `argument` makes this a file call: the body is then binary and the arguments travel in the
  // header.
  const send = (path: string, body: string, argument?: string) =>
    fetch(`${running.url}/dropbox/2/${path}`, {
      method: 'POST',
      headers: {
        ...headers,
        'Content-Type': argument ? 'application/octet-stream' : 'application/json',
        ...(argument && { 'Dropbox-API-Arg': argument }),
      },
      body,
    });
  // Dropbox rejects a Content-Type header if there is no body.
  expect((await send('users/get_current_account', '')).status).toBe(400);
  const call = async (path: string, body: object) => (await send(path, JSON.stringify(body))).json();
  // The folder is named 'Bank statements'; the lower-case path checks that case doesn't matter.
  // The second call sends only the cursor, which carries the path and the position.
  const first = await call('files/list_folder', { path: '/bank statements' });
  const second = await call('files/list_folder/continue', { cursor: first.cursor });
  expect([first.entries.length, first.has_more, second.entries.length, second.has_more]).toEqual([20, true, 7, false]);
  const received = await call('sharing/list_received_files', { limit: 20 });
  expect([received.entries.length, received.has_more]).toEqual([20, true]);
  // Received files never show a size, and every second one lacks its path, starting with the entry
  // at index 1.
  expect(received.entries[0]).not.toHaveProperty('size');
  expect(received.entries[1]).not.toHaveProperty('path_lower');
  // This cursor belongs to the listing of received files, so the folder listing must refuse it.
  expect((await send('files/list_folder/continue', JSON.stringify({ cursor: received.cursor }))).status).toBe(409);

  const upload = async (argument: object, body: string) =>
    (await send('files/upload', body, JSON.stringify(argument))).json();
  const added = await upload({ mode: 'add', path: '/Conference Programme.pdf', autorename: true }, '%PDF-1');
  expect(added.name).toBe('Conference Programme (1).pdf');
  // Overwriting by id keeps the id, and an empty body is valid content of size 0.
  expect(await upload({ mode: 'overwrite', path: added.id }, '')).toMatchObject({ id: added.id, size: 0 });
  // Three malformed calls: an upload with JSON as its Content-Type, a header with a non-ASCII
  // letter, which fetch can still send because it is Latin-1, and a JSON call sent as if it were a
  // file call.
  expect((await send('files/upload', '{"path":"/x.pdf"}')).status).toBe(400);
  expect((await send('files/upload', '%PDF-1', '{"path":"/é.pdf"}')).status).toBe(400);
  expect((await send('files/list_folder', '{}', '{"path":""}')).status).toBe(400);
});
