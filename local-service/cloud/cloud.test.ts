import { TestService } from '../testing/TestApp';
import type { Provider } from './CloudAccounts';

const email = 'maya.lindqvist@fernhill.example';
const driveScope = 'https://www.googleapis.com/auth/drive';
let running: TestService;
beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

/** The consent page, answered, and its code exchanged. */
async function connect(provider: Provider, scope: string) {
  const redirectUri = `${running.address}/login`;
  const answer = await fetch(`${running.address}/${provider}/oauth2/authorize`, {
    method: 'POST',
    redirect: 'manual',
    body: new URLSearchParams({ redirect_uri: redirectUri, state: 's', email, scope }),
  });
  const code = new URL(answer.headers.get('location') ?? '').searchParams.get('code') ?? '';
  const exchange = () =>
    fetch(`${running.address}/${provider}/oauth2/token`, {
      method: 'POST',
      body: new URLSearchParams({ grant_type: 'authorization_code', code, redirect_uri: redirectUri }),
    });
  const tokens = await (await exchange()).json();
  expect((await exchange()).status).toBe(400);
  return { Authorization: `Bearer ${tokens.access_token}` };
}

const types =
  "(mimeType='application/pdf' or mimeType contains 'image/' or mimeType='application/vnd.google-apps.folder')";

test('Google Drive lists folders first and page by page, and gives, takes and refuses files', async () => {
  const headers = await connect('google', driveScope);
  const files = `${running.address}/google/drive/v3/files`;
  const list = async (q: string, pageToken = '') =>
    (await fetch(`${files}?${new URLSearchParams({ q, pageSize: '20', pageToken })}`, { headers })).json();
  const root = await list(`'me' in owners  and 'root' in parents and ${types}`);
  expect(root.files[0]).toMatchObject({ name: 'Bank statements' });
  expect(root.files.map(({ name }: { name: string }) => name)).not.toContain('Notes.txt');
  const first = await list(`'${root.files[0].id}' in parents and ${types}`);
  const second = await list(`'${root.files[0].id}' in parents and ${types}`, first.nextPageToken);
  expect([first.files.length, second.files.length, second.nextPageToken]).toEqual([20, 7, undefined]);

  const id = (name: string) => root.files.find((file: { name: string }) => file.name === name).id;
  const media = (name: string) => fetch(`${files}/${id(name)}?alt=media`, { headers });
  expect(await (await media('Conference Programme.pdf')).text()).toMatch(/^%PDF/);
  expect((await media('Not for you.pdf')).status).toBe(403);
  const content = `${files.replace('/drive', '/upload/drive')}/${id('Conference Programme.pdf')}?uploadType=media`;
  await fetch(content, { method: 'PATCH', headers, body: '%PDF-edited' });
  expect(await (await media('Conference Programme.pdf')).text()).toBe('%PDF-edited');
});

test.each([
  ['without the scope', 403, 'contacts', () => {}],
  ['with an expired token', 401, driveScope, () => running.service.cloudAccounts.expire('google', email, false)],
])('Google Drive %s answers %i', async (_when, status, scope, happen) => {
  const headers = await connect('google', scope);
  happen();
  expect((await fetch(`${running.address}/google/drive/v3/files`, { headers })).status).toBe(status);
});

test('Dropbox goes on with a listing, renames rather than replaces, and overwrites by id', async () => {
  const headers = await connect('dropbox', '');
  const call = async (path: string, body: object) =>
    (
      await fetch(`${running.address}/dropbox/2/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
    ).json();
  const upload = async (argument: object, body: string) =>
    (
      await fetch(`${running.address}/dropbox/2/files/upload`, {
        method: 'POST',
        headers: { ...headers, 'Dropbox-API-Arg': JSON.stringify(argument) },
        body,
      })
    ).json();
  const first = await call('files/list_folder', { path: '/bank statements' });
  const second = await call('files/list_folder/continue', { cursor: first.cursor });
  expect([first.entries.length, first.has_more, second.entries.length, second.has_more]).toEqual([20, true, 7, false]);

  const name = '/Conference Programme.pdf';
  const added = await upload({ mode: 'add', path: name, autorename: true }, '%PDF-1');
  expect(added.name).toBe('Conference Programme (1).pdf');
  expect(await upload({ mode: 'overwrite', path: added.id }, '%PDF-2')).toMatchObject({ id: added.id });
  const received = await call('sharing/list_received_files', { limit: 20 });
  expect(received.entries.map((entry: { name: string }) => entry.name)).toEqual(['Neighbourhood Newsletter.pdf']);
});
