/*
 * Serves and accepts stored files over HTTP. Signed URLs are verified first, which yields the
 * person they were issued to, and then checked against the documents that person can reach now.
 * Thumbnails, attachments and avatars take no signature, so their handlers restrict which keys can
 * be asked for. Reads end in the same response builder, which adds the protective headers.
 */
import { documentRole } from '../database/access';
import { fail } from '../database/errors';
import type { RestCall, Route } from '../server/routes';
import { portrait } from './portrait';
import type { StoredFile } from './Storage';

/** Uploaded files have the same origin as the app. The sandbox keeps scripts in them from running with its rights. */
const harmless = { 'Content-Security-Policy': 'sandbox', 'X-Content-Type-Options': 'nosniff' };

const fileResponse = (file: StoredFile | undefined, headers = {}) =>
  file
    ? new Response(file.bytes as BodyInit, { headers: { 'Content-Type': file.mimeType, ...harmless, ...headers } })
    : fail('file_not_exists');

/**
 * Decodes after cutting off the route's prefix, so `/storage/signed/images%2Fa.png` becomes
 * `images/a.png`.
 */
const keyIn = ({ path }: RestCall, root: string) => decodeURIComponent(path.slice(root.length));

/** Checks access again, because the user may have lost it since the URL was signed. */
function checkStillAllowed({ call }: RestCall, key: string, personId: string) {
  // Someone who has been deleted since the signing becomes null and is judged by `documentRole`
  // like that.
  const person = call.database.people.get(personId) ?? null;
  // Copies of a document use the same images.
  const holders = [...call.database.documents.values()].filter(
    ({ images, remoteId }) => remoteId === key || images.has(key),
  );
  // A saved signature may remain when its stamps have been redacted.
  const isOfOther = key.startsWith('signatures/') && !key.startsWith(`signatures/${personId}/`);
  // One holder that gives the person a role is enough. A key without holders passes on its
  // signature alone, unless it lies in the signature folder of another person: `signatures/p1/x`
  // is refused to `p2` if no document uses it.
  if ((holders.length > 0 || isOfOther) && !holders.some((document) => documentRole(call.database, person, document))) {
    fail('forbidden_resource');
  }
}

async function read(given: RestCall<'storage'>): Promise<Response> {
  const key = keyIn(given, '/storage/signed/');
  const { storage } = given.call.service;
  checkStillAllowed(given, key, storage.verify(key, 'GET', given.query));
  // With `no-cache`, a browser must ask again before it reuses its copy, so that a lost access
  // takes effect.
  return fileResponse(await storage.get(key), { 'Cache-Control': 'private, no-cache' });
}

async function write(given: RestCall<'storage'>): Promise<Response> {
  const key = keyIn(given, '/storage/signed/');
  const { storage } = given.call.service;
  // Runs before the body is read, so a refused upload isn't loaded into memory here. The signature
  // is verified for PUT, separately from GET.
  checkStillAllowed(given, key, storage.verify(key, 'PUT', given.query));
  const bytes = new Uint8Array(await given.request.arrayBuffer());
  const mimeType = given.request.headers.get('content-type') ?? 'application/octet-stream';
  given.note({ key, mimeType, size: bytes.length });
  storage.put(key, { bytes, mimeType });
  return new Response(null, { status: 200 });
}

/** Thumbnails and attachments have unsigned URLs. Only their long random keys protect them. */
const readOpen = (folder: string, root: string) => async (given: RestCall<'storage'>) => {
  const key = keyIn(given, root);
  // Without the comparison of the folder, this route would hand out any stored key without a
  // signature.
  const file = key.startsWith(`${folder}/`) ? await given.call.service.storage.get(key) : undefined;
  return fileResponse(file, { 'Cache-Control': 'private, max-age=31536000, immutable' });
};

async function readAvatar({ call, query }: RestCall<'storage'>): Promise<Response> {
  const remoteId = query.get('remoteId') ?? '';
  const holders = [call.database.people, call.database.organizations, call.database.teams];
  const isKnown = holders.some((held) => [...held.values()].some((each) => each.avatarRemoteId === remoteId));
  // The key must belong to a person, an organization or a team, or else any stored file could be
  // read here. The empty key is excluded separately, because records without an avatar can hold an
  // empty string.
  if (!remoteId || !isKnown) fail('not_found');
  const stored = await call.service.storage.get(remoteId);
  // A known avatar without a stored file gets a drawn portrait instead of an error.
  return fileResponse(stored ?? { bytes: portrait(remoteId), mimeType: 'image/png' }, {
    'Cache-Control': 'private, max-age=86400',
  });
}

/**
 * The root given to `readOpen` must equal the path before the star, because `keyIn` cuts off
 * exactly that length.
 */
export const storageRoutes: Route<'storage'>[] = [
  { method: 'GET', path: '/storage/signed/*', kind: 'storage', handle: read },
  { method: 'PUT', path: '/storage/signed/*', kind: 'storage', handle: write },
  {
    method: 'GET',
    path: '/storage/resources/*',
    kind: null,
    handle: readOpen('thumbnails', '/storage/resources/'),
  },
  {
    method: 'GET',
    path: '/storage/attachments/*',
    kind: null,
    handle: readOpen('attachments', '/storage/attachments/'),
  },
  { method: 'GET', path: '/api/web/user/getAvatar', kind: null, handle: readAvatar },
];
