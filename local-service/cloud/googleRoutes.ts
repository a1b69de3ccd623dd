import { json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import type { CloudFile, Drive } from './CloudDrives';
import { folderType } from './cloudSeed';

const refuse = (code: number, message: string) => json({ error: { code, message, errors: [{ message }] } }, code);

type Handler = (drive: Drive, given: RestCall<'cloudDrives'>) => Response | Promise<Response>;

/** Every call to the drive needs a good token with the drive's own scope. */
const withDrive = (handle: Handler) => (given: RestCall<'cloudAccounts' | 'cloudDrives'>) => {
  const { cloudAccounts, cloudDrives } = given.call.service;
  const grant = cloudAccounts.authorize('google', given.request.headers.get('authorization'));
  if (!grant) return refuse(401, 'Request had invalid authentication credentials.');
  if (!grant.scope.includes('/auth/drive')) return refuse(403, 'Request had insufficient authentication scopes.');
  return handle(cloudDrives.of('google', grant.email), given);
};

const view = ({ call }: RestCall, file: CloudFile) => ({
  mimeType: file.mimeType,
  id: file.id,
  name: file.name,
  webContentLink: `${call.origin}/google/drive/v3/files/${file.id}?alt=media`,
  trashed: false,
  modifiedTime: new Date(file.modifiedAt).toISOString(),
  ownedByMe: !file.isShared,
  ...(file.mimeType !== folderType && {
    size: String(file.size),
    md5Checksum: file.key.slice(-24),
    thumbnailLink: `${call.origin}/google/thumbnails/${file.key}`,
  }),
});

/** The few forms of question that the app asks. */
function matching(drive: Drive, question: string): CloudFile[] {
  const parent = question.match(/'([^']+)' in parents/)?.[1];
  const belongs = (file: CloudFile) => {
    if (question.includes('sharedWithMe')) return file.isShared && file.parentId === null;
    return parent === 'root' ? !file.isShared && file.parentId === null : file.parentId === parent;
  };
  const types = [...question.matchAll(/mimeType= ?'([^']+)'/g)].map(([, type]) => type);
  const isWanted = ({ mimeType }: CloudFile) =>
    types.includes(mimeType) || (question.includes("contains 'image/'") && mimeType.startsWith('image/'));
  return [...drive.values()]
    .filter((file) => belongs(file) && isWanted(file))
    .sort((a, b) => Number(b.mimeType === folderType) - Number(a.mimeType === folderType));
}

const list: Handler = (drive, given) => {
  const { query } = given;
  const pageSize = Number(query.get('pageSize') ?? 100);
  const start = Number(query.get('pageToken') ?? 0);
  const found = matching(drive, query.get('q') ?? '');
  const isLast = start + pageSize >= found.length;
  return json({
    files: found.slice(start, start + pageSize).map((file) => view(given, file)),
    ...(!isLast && { nextPageToken: String(start + pageSize) }),
  });
};

const fileIn = (drive: Drive, { path }: RestCall) => drive.get(decodeURIComponent(path.split('/').at(-1) ?? ''));

const read: Handler = async (drive, given) => {
  const file = fileIn(drive, given);
  if (!file || file.refusal === 404) return refuse(404, 'File not found.');
  if (given.query.get('alt') !== 'media') return json(view(given, file));
  if (file.refusal) return refuse(file.refusal, 'The user does not have sufficient permissions for this file.');
  const content = await given.call.service.cloudDrives.read(file);
  return new Response(content?.bytes as BodyInit, { headers: { 'Content-Type': file.mimeType } });
};

const mayWrite = (file: CloudFile) => !file.refusal && !file.isShared;

const rename: Handler = async (drive, given) => {
  const file = fileIn(drive, given);
  const { name } = await given.readJson<{ name: string }>();
  given.note({ name });
  if (!file) return refuse(404, 'File not found.');
  if (!mayWrite(file)) return refuse(403, 'The user does not have sufficient permissions for this file.');
  file.name = name ?? file.name;
  return json(view(given, file));
};

const overwrite: Handler = async (drive, given) => {
  const file = fileIn(drive, given);
  if (!file || file.refusal === 404) return refuse(404, 'File not found.');
  if (!mayWrite(file)) return refuse(403, 'The user does not have sufficient permissions for this file.');
  const bytes = new Uint8Array(await given.request.arrayBuffer());
  if (bytes.length === 0) return refuse(400, 'The file is empty.');
  given.note({ name: file.name, size: bytes.length });
  given.call.service.cloudDrives.write(file, bytes);
  return json(view(given, file));
};

/** One part with the facts as JSON, one with the file as base64. */
const upload: Handler = async (drive, given) => {
  const body = await given.request.text();
  const boundary = given.request.headers.get('content-type')?.match(/boundary="?([^";]+)"?/)?.[1];
  const parts = boundary ? body.split(`--${boundary}`).slice(1, -1) : [];
  const [facts, content] = parts.map((part) => part.slice(part.indexOf('\r\n\r\n') + 4).trim());
  if (!content) return refuse(400, 'The file is missing.');
  const { name, mimeType, parents = [] } = JSON.parse(facts) as { name: string; mimeType?: string; parents?: string[] };
  const parentId = parents[0] && parents[0] !== 'root' ? parents[0] : null;
  if (parentId && !drive.has(parentId)) return refuse(404, 'File not found.');
  const bytes = new Uint8Array(Buffer.from(content, 'base64'));
  given.note({ name, mimeType, parents, size: bytes.length });
  const id = given.call.world.newId();
  const file = given.call.service.cloudDrives.add(
    drive,
    {
      id,
      name,
      mimeType: mimeType ?? 'application/octet-stream',
      parentId,
      isShared: false,
      modifiedAt: Date.now(),
    },
    bytes,
  );
  return json(view(given, file));
};

export const googleRoutes: Route<'cloudAccounts' | 'cloudDrives'>[] = [
  { method: 'GET', path: '/google/drive/v3/files', kind: 'rest', answer: withDrive(list) },
  { method: 'GET', path: '/google/drive/v3/files/*', kind: 'rest', answer: withDrive(read) },
  { method: 'PATCH', path: '/google/drive/v3/files/*', kind: 'rest', answer: withDrive(rename) },
  { method: 'POST', path: '/google/upload/drive/v3/files', kind: 'rest', answer: withDrive(upload) },
  { method: 'PATCH', path: '/google/upload/drive/v3/files/*', kind: 'rest', answer: withDrive(overwrite) },
  {
    method: 'GET',
    path: '/google/thumbnails/*',
    kind: null,
    answer: async ({ call, path }) => {
      const file = call.service.cloudDrives.byKey(path.slice('/google/thumbnails/'.length));
      if (!file) return refuse(404, 'File not found.');
      const { bytes, mimeType } = await call.service.cloudDrives.thumbnail(file);
      return new Response(bytes as BodyInit, { headers: { 'Content-Type': mimeType } });
    },
  },
];
