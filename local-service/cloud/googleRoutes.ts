/*
 * Answers Drive v3 REST calls from the simulated drives that the cloudDrives service holds. Drive
 * calls pass through one wrapper, which turns the bearer token into an account and gives the
 * handler that account's drive. The handlers check the request and the file before they change
 * anything, and describe files through one shared field filter. Thumbnails take a separate path:
 * their route finds the file by its key instead of by account.
 */
import { json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import { isOfType } from '../storage/fileTypes';
import type { CloudFile, Drive } from './CloudDrives';
import { folderType } from './cloudSeed';
import { DriveQuery } from './DriveQuery';

/**
 * The code is sent both in the body and as the HTTP status, and the message both at the top and in
 * the errors list, so clients may read either.
 */
const errorResponse = (code: number, message: string) =>
  json({ error: { code, message, errors: [{ message }] } }, code);
const notFound = () => errorResponse(404, 'File not found.');
const noPermission = () => errorResponse(403, 'The user does not have sufficient permissions for this file.');

type Handler = (drive: Drive, given: RestCall<'cloudDrives'>) => Response | Promise<Response>;

/** Requires a valid token with the scope for Google Drive. */
const withDrive = (handle: Handler) => (given: RestCall<'cloudAccounts' | 'cloudDrives'>) => {
  const { cloudAccounts, cloudDrives } = given.call.service;
  // No grant means 401, which tells an app to renew its token. A valid grant that lacks the scope
  // gets 403 below, where renewing wouldn't help.
  const grant = cloudAccounts.authorize('google', given.request.headers.get('authorization'));
  if (!grant) return errorResponse(401, 'Request had invalid authentication credentials.');
  const account = grant.email;
  // Noted before the scope is checked, so that a call refused for its scope still shows its
  // account and query.
  given.note({ account, ...Object.fromEntries(given.query) });
  // This looks for a substring in the space-separated scopes, so narrower ones that continue after
  // "/auth/drive", such as "/auth/drive.file", are accepted as well.
  if (!grant.scope.includes('/auth/drive'))
    return errorResponse(403, 'Request had insufficient authentication scopes.');
  return handle(cloudDrives.of('google', account), {
    ...given,
    // Adds the account to whatever a handler notes, so handlers pass only their own facts.
    note: (facts) => given.note({ account, ...Object(facts) }),
  });
};

/**
 * Builds every field that a client can ask for; view picks from them. Folders lack the link, size,
 * checksum and thumbnail, because spreading false adds nothing. The size is a string, and the
 * checksum is the file's version, so clients see a new checksum when the version changes.
 */
const allFields = ({ call }: RestCall, file: CloudFile): Record<string, unknown> => ({
  mimeType: file.mimeType,
  id: file.id,
  name: file.name,
  trashed: false,
  modifiedTime: new Date(file.modifiedAt).toISOString(),
  ownedByMe: !file.isShared,
  ...(file.mimeType !== folderType && {
    webContentLink: `${call.origin}/google/drive/v3/files/${file.id}?alt=media`,
    size: String(file.size),
    md5Checksum: file.version,
    thumbnailLink: `${call.origin}/google/thumbnails/${file.key}`,
  }),
});

/** Returns the requested fields, by default only id, name and type. */
function view(given: RestCall, file: CloudFile, fields = given.query.get('fields') ?? 'id,name,mimeType') {
  // Names that aren't known are left out without an error. For a folder, "id,size" therefore
  // returns only the id.
  const known = allFields(given, file);
  return Object.fromEntries(fields.split(',').flatMap((name) => (name in known ? [[name, known[name]]] : [])));
}

const list: Handler = (drive, given) => {
  const { query } = given;
  // A missing q is read like an empty one. Only a query that can't be read is answered with 400.
  const question = DriveQuery.read(query.get('q') ?? '');
  if (!question) return errorResponse(400, 'Invalid Value');
  if (!question.isAboutKnownFolder(drive)) return notFound();
  // The page token is simply the index of the next page's first file. With 250 files and the
  // default size of 100, the tokens are "100" and "200", and the third page has none because 300
  // is not below 250.
  const pageSize = Number(query.get('pageSize') ?? 100);
  const start = Number(query.get('pageToken') ?? 0);
  const found = question.answer(drive);
  const asked = query.get('fields') ?? 'nextPageToken,files(id,name,mimeType)';
  // A client that names its fields without nextPageToken gets no token, even if more files follow.
  const hasNextPage = start + pageSize < found.length && asked.includes('nextPageToken');
  // The part in brackets after "files" selects the fields of each file:
  // "nextPageToken,files(id,size)" passes "id,size" to view. Without such a part, view gets
  // undefined and falls back to its own default.
  return json({
    files: found.slice(start, start + pageSize).map((file) => view(given, file, asked.match(/files\((.*)\)/)?.[1])),
    ...(hasNextPage && { nextPageToken: String(start + pageSize) }),
  });
};

/**
 * The id is the last segment of the path, so this works for both the plain and the upload routes.
 */
const fileIn = (drive: Drive, { path }: RestCall) => drive.get(decodeURIComponent(path.split('/').at(-1) ?? ''));

const read: Handler = async (drive, given) => {
  const file = fileIn(drive, given);
  // A refusal of 404 makes an existing file look missing. Other refusals still let the metadata
  // through and stop only the download further down.
  if (!file || file.refusal === 404) return notFound();
  const content = await given.call.service.cloudDrives.read(file);
  if (given.query.get('alt') !== 'media') return json(view(given, file));
  if (file.mimeType === folderType) return errorResponse(403, 'Only files with binary content can be downloaded.');
  if (file.refusal) return errorResponse(file.refusal, 'The user does not have sufficient permissions for this file.');
  return new Response(content?.bytes as BodyInit, { headers: { 'Content-Type': file.mimeType } });
};

/**
 * Any refusal code blocks writing, also one that leaves the metadata readable. For a folder, this
 * decides whether files can be uploaded into it.
 */
const canWrite = (file: CloudFile) => !file.refusal && !file.isReadOnly;

const rename: Handler = async (drive, given) => {
  const file = fileIn(drive, given);
  const { name } = await given.readJson<{ name: string }>();
  // Noted before the checks, so the log shows the wanted name even if the rename is refused.
  given.note({ name });
  if (!file || file.refusal === 404) return notFound();
  if (!canWrite(file)) return noPermission();
  // Without a name in the body, the file keeps its old one.
  file.name = name ?? file.name;
  return json(view(given, file));
};

/** Sets the file's type to the request's Content-Type. */
const overwrite: Handler = async (drive, given) => {
  const file = fileIn(drive, given);
  if (given.query.get('uploadType') !== 'media') return errorResponse(400, 'The uploadType is missing.');
  if (!file || file.refusal === 404) return notFound();
  if (!canWrite(file) || file.mimeType === folderType) return noPermission();
  const bytes = new Uint8Array(await given.request.arrayBuffer());
  // Without a Content-Type header the type stays as it is, and the new bytes must match it.
  const mimeType = given.request.headers.get('content-type') ?? file.mimeType;
  given.note({ name: file.name, mimeType, size: bytes.length });
  // Must come before the assignment below: a refused upload leaves both the type and the content
  // of the file untouched.
  if (bytes.length === 0 || !isOfType(bytes, mimeType))
    return errorResponse(400, 'The file is not what its type says.');
  file.mimeType = mimeType;
  given.call.service.cloudDrives.write(file, bytes);
  return json(view(given, file));
};

type Part = { headers: string; content: string };

function partsOf(body: string, contentType: string | null): Part[] {
  // Without a boundary there are no parts, which upload answers with 400.
  const boundary = contentType?.match(/^multipart\/(?:related|mixed);.*boundary="?([^";]+)"?/)?.[1];
  // Splitting at the boundary leaves the text before the first part and the "--" after the last
  // marker as outer pieces. A body with two parts gives four pieces, and slice keeps the middle
  // two.
  const parts = boundary ? body.split(`--${boundary}`).slice(1, -1) : [];
  return parts.map((part) => {
    // A blank line ends the headers. Its two line breaks are four characters, which the content
    // skips; trim removes the line break before the next boundary.
    const end = part.indexOf('\r\n\r\n');
    return { headers: part.slice(0, end), content: part.slice(end + 4).trim() };
  });
}

/**
 * Line breaks within the base64 text are allowed. At least one character is needed, so an empty
 * file is refused here.
 */
const isBase64 = ({ headers, content }: Part) =>
  /content-transfer-encoding: *base64/i.test(headers) && /^[A-Za-z0-9+/\s]+=*$/.test(content);

/** Reads a multipart body: metadata as JSON, then the file as base64. */
const upload: Handler = async (drive, given) => {
  if (given.query.get('uploadType') !== 'multipart') return errorResponse(400, 'The uploadType is missing.');
  // The order matters: metadata first, then the file. Further parts are ignored.
  const [facts, content] = partsOf(await given.request.text(), given.request.headers.get('content-type'));
  // If the second part exists, so does the first, which is why facts can be used below without a
  // check.
  if (!content || !isBase64(content)) return errorResponse(400, 'The file is missing, or not in base64.');
  const {
    name,
    mimeType = 'application/octet-stream',
    parents = [],
  } = JSON.parse(facts.content) as {
    name: string;
    mimeType?: string;
    parents?: string[];
  };
  // Only the first parent counts.
  const parent = drive.get(parents[0]);
  // No parent, or "root", passes this check. Any other id must belong to a folder in this drive.
  if (parents[0] && parents[0] !== 'root' && parent?.mimeType !== folderType) return notFound();
  if (parent && !canWrite(parent)) return noPermission();
  const bytes = new Uint8Array(Buffer.from(content.content, 'base64'));
  given.note({ name, mimeType, parents, size: bytes.length });
  if (!isOfType(bytes, mimeType)) return errorResponse(400, 'The file is not what its type says.');
  // A file inherits isShared from its folder, so an upload to a shared folder is reported with
  // ownedByMe false.
  const location = { parentId: parent?.id ?? null, isShared: parent?.isShared ?? false };
  const id = given.call.database.newId();
  const file = given.call.service.cloudDrives.add(
    drive,
    { id, name, mimeType, ...location, modifiedAt: Date.now() },
    bytes,
  );
  return json(view(given, file));
};

/**
 * PATCH on the plain path renames a file, while PATCH on the upload path replaces its content.
 */
export const googleRoutes: Route<'cloudAccounts' | 'cloudDrives'>[] = [
  { method: 'GET', path: '/google/drive/v3/files', kind: 'rest', handle: withDrive(list) },
  { method: 'GET', path: '/google/drive/v3/files/*', kind: 'rest', handle: withDrive(read) },
  { method: 'PATCH', path: '/google/drive/v3/files/*', kind: 'rest', handle: withDrive(rename) },
  { method: 'POST', path: '/google/upload/drive/v3/files', kind: 'rest', handle: withDrive(upload) },
  { method: 'PATCH', path: '/google/upload/drive/v3/files/*', kind: 'rest', handle: withDrive(overwrite) },
  {
    method: 'GET',
    path: '/google/thumbnails/*',
    kind: null,
    handle: async ({ call, path }) => {
      // This is the key that allFields puts into thumbnailLink, so the path there and the prefix
      // here must stay the same.
      const file = call.service.cloudDrives.byKey(path.slice('/google/thumbnails/'.length));
      const picture = file && (await call.service.cloudDrives.thumbnail(file));
      if (!picture) return notFound();
      const { bytes, mimeType } = picture;
      return new Response(bytes as BodyInit, { headers: { 'Content-Type': mimeType } });
    },
  },
];
