/*
 * Checks how an upload is put together, how its errors reach the caller and that it stops once its
 * user has left. No request goes out, because `api.post` is mocked in each test that uploads. The
 * form's parts are recorded as they are appended, then compared with the expected variables and
 * file map.
 */
import { gql } from '@apollo/client';
import { fileStore } from '@/platform/files/fileStore';
import { api } from '@/services/rest/restClient';
import { signOut } from '@/state/authentication/authenticationSlice';
import { startFeature } from '../../../jest/featureStore';
import { clientUpload, readUploadResponse } from './clientUpload';
import { UserChangedError } from './currentUser';

const mutation = gql`mutation send($files: [Upload]!) { send(files: $files) { _id } }`;
const file = (name: string) => ({ uri: `file:///${name}`, name, type: 'application/pdf' });

/**
 * Each test needs a fresh session, because `clientUpload` sends only while the user who started it
 * is signed in.
 */
let store: Awaited<ReturnType<typeof startFeature>>;
beforeEach(async () => {
  store = await startFeature();
});

// Each case gives the variables, what should remain of them with null in place of each file, and
// the map from part name to file path. For example, part 1 of the first case belongs at
// `variables.files.1.file`.
it.each([
  [
    {
      files: [
        { type: 'thumbnail', file: file('a.png') },
        { type: 'document', file: file('a.pdf') },
      ],
      orgId: 'o',
    },
    {
      orgId: 'o',
      files: [
        { type: 'thumbnail', file: null },
        { type: 'document', file: null },
      ],
    },
    { 0: ['variables.files.0.file'], 1: ['variables.files.1.file'] },
  ],
  [
    { input: { documentId: 'a' }, file: file('a.pdf') },
    { input: { documentId: 'a' }, file: null },
    { 0: ['variables.file'] },
  ],
])('sends files next to the variables that refer to them (case %#)', async (variables, expected, map) => {
  const parts: [string, unknown][] = [];
  const append = jest.spyOn(FormData.prototype, 'append').mockImplementation((name, value) => {
    parts.push([name, value]);
  });
  // The file's name stands in for its content, so the last part can be compared with `a.pdf`.
  jest.spyOn(fileStore, 'toFormPart').mockImplementation(async ({ name }) => name as unknown as Blob);
  const post = jest.spyOn(api, 'post').mockResolvedValue({ data: {} });
  await clientUpload({ mutation, variables });
  // The order matters: first the operations, then the map, then the files under the map's keys.
  const [[, operations], [, fileMap], ...files] = parts;
  expect(JSON.parse(operations as string)).toEqual({
    query: expect.stringContaining('send(files'),
    variables: expected,
  });
  expect(JSON.parse(fileMap as string)).toEqual(map);
  expect(files.map(([name]) => name)).toEqual(Object.keys(map));
  expect(files.at(-1)?.[1]).toBe('a.pdf');
  expect(post).toHaveBeenCalledWith('/graphql', expect.any(FormData), expect.anything());
  // The mock sits on the shared prototype, so without this later forms would stay empty.
  append.mockRestore();
});

it('treats errors in a successful response as a failure', () => {
  const errors = [{ message: 'No', extensions: { code: 'x' } }];
  expect(() => readUploadResponse({ data: { errors } })).toThrow('No');
  expect(readUploadResponse({ data: { data: { _id: 'a' } } })).toEqual({ _id: 'a' });
});

// Here the mutation's errors are nested in the error response, and the upload copies them onto the
// rejected error itself.
it('returns the errors of a request that was rejected as a whole', async () => {
  const errors = [{ message: 'No', extensions: { code: 'x', statusCode: 500 } }];
  const refused = Object.assign(new Error('Request failed'), { response: { data: { errors } } });
  jest.spyOn(api, 'post').mockRejectedValue(refused);
  await expect(clientUpload({ mutation, variables: {} })).rejects.toMatchObject({ errors });
});

it('sends nothing after the user has signed out', async () => {
  const post = jest.spyOn(api, 'post').mockResolvedValue({ data: {} });
  // Drops the calls of earlier tests, which the same mock may still hold.
  post.mockClear();
  // The sign-out runs in a microtask, after `clientUpload` has noted the current user as owner but
  // before `turn` resolves.
  const turn = Promise.resolve().then(() => void store.dispatch(signOut()));
  await expect(clientUpload({ mutation, variables: {}, turn })).rejects.toThrow(UserChangedError);
  expect(post).not.toHaveBeenCalled();
});
