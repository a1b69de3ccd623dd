/*
 * Runs `writeToDrive` against mocked drive requests and a mocked file store. A case queues what
 * the drive reports about the file, then checks the returned outcome and, in several tests, the
 * number of uploads. Opened versions live in a module-wide map by document id, so `beforeEach`
 * registers document `a` as opened at `v1` before each case.
 */
import { AxiosError, type AxiosResponse } from 'axios';
import { fileStore } from '@/platform/files/fileStore';
import { apiDropbox, apiGoogleDrive } from '@/services/rest/restClient';
import { setDropboxAuthorize, setGoogleAuthorize } from '@/state/authentication/authenticationSlice';
import { flushPromises, startFeature, waitFor } from '../../jest/featureStore';
import { rememberOpenedVersion, writeToDrive } from './writeToDrive';

const email = 'maya@fernhill.example';
const save = async () => ({ uri: 'file:///a.pdf', name: 'a.pdf', type: 'application/pdf' });
const answer = (status: number, data: object) => ({ status, data }) as AxiosResponse;
const refuse = (status: number, data: object) => new AxiosError('', '', undefined, undefined, answer(status, data));

const put = jest.spyOn(fileStore, 'putFile');
/**
 * Keyed by service name, so that tests can select a spy with `facts[service]`. Without a queued
 * response, these spies call the real method.
 */
const facts = { google: jest.spyOn(apiGoogleDrive, 'get'), dropbox: jest.spyOn(apiDropbox, 'post') };
jest.spyOn(fileStore, 'size').mockResolvedValue(9);
const content = jest.spyOn(fileStore, 'readBytes').mockResolvedValue(new Uint8Array());

beforeEach(async () => {
  // The body has the hash under the names of both services, so this default response, which
  // reports `v3` as written, serves both. The reset also drops responses that an earlier case left
  // unused.
  put.mockReset().mockResolvedValue({ status: 200, body: '{"md5Checksum":"v3","content_hash":"v3"}' });
  const store = await startFeature();
  const later = Date.now() + 1e6;
  store.dispatch(setGoogleAuthorize({ accessToken: 't', email }));
  store.dispatch(setDropboxAuthorize({ dropboxToken: 't', dropboxEmail: email, dropboxTokenExpiration: later }));
  // After a case that wrote `v3`, this replaces the record, because `v1` is then unknown.
  rememberOpenedVersion('a', 'v1');
});

const held = (version: string) => answer(200, { md5Checksum: version, content_hash: version, path_display: '/a.pdf' });
const gone = refuse(409, { error_summary: 'path/not_found/..' });
const busy = refuse(503, {});
const conflict = { status: 409, body: '{"error_summary":"path/conflict/file/.."}' };

// After the description come the drive's answer, the versions from the user's other devices, the
// upload response, the outcome and the number of uploads. With `v1` opened and own versions `v1`
// and `v2`, a `v2` in the drive is known but a `v4` isn't. Code 403 alone would mean `denied`; a
// full drive must yield `failed`.
it.each([
  ['google', 'the opened version', held('v1'), [], undefined, ['v1', 'v3'], 1],
  ['google', 'a version written by another device of the user', held('v2'), ['v1', 'v2'], undefined, ['v1', 'v3'], 1],
  ['google', 'a version written by another user', held('v2'), [], undefined, 'newer', 0],
  ['google', 'a version written after that of the other device', held('v4'), ['v1', 'v2'], undefined, 'newer', 0],
  ['google', 'a full drive', held('v1'), [], { status: 403, body: '"storageQuotaExceeded"' }, 'failed', 1],
  ['dropbox', 'the opened version', held('v1'), [], undefined, ['v1', 'v3'], 1],
  ['dropbox', 'a version written by another user', held('v2'), [], undefined, 'newer', 0],
  ['dropbox', 'a version written by another user during the save', held('v1'), [], conflict, 'newer', 1],
  ['dropbox', 'a deleted file', gone, [], undefined, 'missing', 0],
  ['dropbox', 'a busy drive', busy, [], undefined, 'failed', 0],
] as const)(
  'saves to %s only if no newer version would be lost: %s',
  async (service, _state, state, ownVersions, sent, outcome, writings) => {
    if (state instanceof AxiosError) facts[service].mockRejectedValueOnce(state);
    else facts[service].mockResolvedValueOnce(state);
    // A conflict makes `writeFile` try once more. This second lookup finds the unknown `v2`, so
    // the save ends as `newer` after a single upload.
    if (sent === conflict) facts[service].mockResolvedValueOnce(held('v2'));
    if (sent) put.mockResolvedValueOnce(sent);
    const document = { _id: 'a', name: 'a.pdf', remoteId: 'r', remoteEmail: email, service };
    expect(await writeToDrive(document, save, [...ownVersions])).toEqual(outcome);
    expect(put).toHaveBeenCalledTimes(writings);
  },
);

it.each([
  ['google', 'd41d8cd98f00b204e9800998ecf8427e'],
  ['dropbox', 'e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855'],
] as const)(
  'recognizes its own file in %s if the upload got no response, even after another one',
  async (service, sum) => {
    const document = { _id: 'a', name: 'a.pdf', remoteId: 'r', remoteEmail: email, service };
    // The contents differ so that the two failed saves leave different hashes. The third save must
    // recognize the first of them, not only the latest.
    content.mockResolvedValueOnce(new Uint8Array()).mockResolvedValueOnce(new Uint8Array(1));
    // The second save fails at the lookup, before any upload, but its hash is added to `attempted`
    // all the same.
    facts[service].mockResolvedValueOnce(held('v1')).mockRejectedValueOnce(busy).mockResolvedValueOnce(held(sum));
    put.mockRejectedValueOnce(new Error('Network Error'));
    expect(await writeToDrive(document, save)).toBe('failed');
    expect(await writeToDrive(document, save)).toBe('failed');
    // Failed attempts leave `opened.version` unchanged, so the replaced version is still `v1`.
    expect(await writeToDrive(document, save)).toEqual(['v1', 'v3']);
  },
);

it('finishes a slow upload before the next one, also if the document was reopened', async () => {
  const document = { _id: 'a', name: 'a.pdf', remoteId: 'r', remoteEmail: email, service: 'google' };
  let finish = (_response: { status: number; body: string }) => {};
  put.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  facts.google.mockResolvedValueOnce(held('v1')).mockResolvedValueOnce(held('v2'));
  const first = writeToDrive(document, save);
  await waitFor(() => put.mock.calls.length === 1);
  // `v1` is still the known version, so the record object stays. The second write holds the same
  // object and sees the `v2` that the first one stores in it. With a new record, it would take
  // `v2` for someone else's.
  rememberOpenedVersion('a', 'v1');
  const second = writeToDrive(document, save);
  await flushPromises();
  expect(put).toHaveBeenCalledTimes(1);
  finish({ status: 200, body: '{"md5Checksum":"v2"}' });
  expect([await first, await second]).toEqual([
    ['v1', 'v2'],
    ['v2', 'v3'],
  ]);
});

it.each([
  ['/b.pdf', true],
  // The number is from Dropbox: "a.pdf" was taken.
  ['/a (1).pdf', false],
])('renames %s in Dropbox after its document, with a number if the name is taken: %s', async (path, autorename) => {
  facts.dropbox.mockResolvedValueOnce(answer(200, { content_hash: 'v1', path_display: path }));
  // The save still counts as a success, although the move is refused.
  facts.dropbox.mockRejectedValueOnce(conflict);
  const document = { _id: 'a', name: 'a.pdf', remoteId: 'r', remoteEmail: email, service: 'dropbox' };
  expect(await writeToDrive(document, save)).toEqual(['v1', 'v3']);
  // A file that already has a number must not get another one, so `autorename` is off for it.
  const moving = { from_path: 'r', to_path: '/a.pdf', autorename };
  expect(facts.dropbox).toHaveBeenLastCalledWith('/files/move_v2', moving);
});

it.each([
  ['with another account', { remoteEmail: 'other@fernhill.example' }, 'otherAccount'],
  ['for a document of another user', { remoteEmail: email, ownerId: 'somebody' }, 'missing'],
])('writes nothing %s', async (_case, facts, outcome) => {
  // The account is checked after `save` has run, but before the drive is asked.
  expect(await writeToDrive({ _id: 'a', remoteId: 'r', service: 'google', ...facts }, save)).toBe(outcome);
  expect(put).not.toHaveBeenCalled();
});
