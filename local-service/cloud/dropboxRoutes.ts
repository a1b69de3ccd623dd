/*
 * Answers the Dropbox API calls of the app from the simulated drives. `withDrive` wraps nearly all
 * handlers: it checks the token, then the Content-Type, then the arguments, and only then passes
 * the account's drive to the handler. Handlers look files up by id or path with `find` and
 * describe them with `view`. Listings return pages whose cursors hold all that is needed to
 * continue, so no listing state is kept between calls.
 */
import { json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import type { CloudFile, Drive } from './CloudDrives';
import { folderType } from './cloudSeed';

/**
 * The last part of the summary becomes the inner tag: 'path/not_found' gives the tag 'not_found'
 * and the summary 'path/not_found/..'.
 */
const conflict = (summary: string) =>
  json({ error_summary: `${summary}/..`, error: { '.tag': 'path', path: { '.tag': summary.split('/').at(-1) } } }, 409);

/** `overwrite` replaces any revision of the file, `update` only the given one. */
type WriteMode = 'add' | 'overwrite' | { '.tag': 'update'; update: string };
/**
 * Describes parsed JSON that nobody has validated, so at run time a field can have another type.
 */
type Argument = { path?: string; cursor?: string; mode?: WriteMode; limit?: number; [name: string]: unknown };
type Handler = (drive: Drive, argument: Argument, given: RestCall<'cloudDrives'>) => Response | Promise<Response>;

const fileType = /^(application\/octet-stream|text\/plain; *charset=utf-8)$/i;

/** Like Dropbox, accepts only certain Content-Types: JSON or, for file contents, binary data or none. */
function hasRightType({ headers }: Request, isFileCall: boolean) {
  const type = headers.get('content-type');
  // A file call may leave out the Content-Type, but a JSON call without one is refused.
  return isFileCall ? !type || fileType.test(type) : /^application\/json/i.test(type ?? '');
}
const wrongType = () => new Response('Error in call to API function: Bad HTTP "Content-Type" header', { status: 400 });

/** Reads the arguments from the JSON body. If the body is a file, they are in an ASCII-only header instead. */
async function readArgument({ request }: RestCall, isFileCall: boolean): Promise<Argument | null> {
  const header = request.headers.get('dropbox-api-arg');
  const hasRightHeader = isFileCall ? header && /^[\x20-\x7e]+$/.test(header) : !header;
  if (!hasRightHeader) return null;
  // The body of a file call stays unread here, because a request body can be read only once and
  // `upload` needs it.
  const text = isFileCall ? (header as string) : await request.text();
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

const withDrive =
  (handle: Handler, isFileCall: boolean): Route<'cloudAccounts' | 'cloudDrives'>['handle'] =>
  async (given) => {
    const { cloudAccounts, cloudDrives } = given.call.service;
    const grant = cloudAccounts.authorize('dropbox', given.request.headers.get('authorization'));
    if (!grant)
      return json({ error_summary: 'expired_access_token/..', error: { '.tag': 'expired_access_token' } }, 401);
    if (!hasRightType(given.request, isFileCall)) return wrongType();
    const argument = await readArgument(given, isFileCall);
    // Comes before the check, so that calls with unreadable arguments are noted, too. Spreading
    // null adds nothing.
    given.note({ account: grant.email, ...argument });
    if (!argument)
      return new Response('Error in call to API function: could not decode input as JSON', { status: 400 });
    return handle(cloudDrives.of('dropbox', grant.email), argument, given);
  };

const isFolder = ({ mimeType }: CloudFile) => mimeType === folderType;

/**
 * Climbs from parent to parent up to the top level, so the path always starts with a slash, as in
 * '/Photos/Harbour.png'. Paths aren't stored, so renaming or moving a folder changes the paths of
 * everything in it.
 */
const pathOf = (drive: Drive, file: CloudFile): string => {
  const parent = drive.get(file.parentId ?? '');
  return `${parent ? pathOf(drive, parent) : ''}/${file.name}`;
};

/** Finds a file by id or by path. Paths are case-insensitive. */
const find = (drive: Drive, path = '') =>
  [...drive.values()].find(
    (file) => `id:${file.id}` === path || pathOf(drive, file).toLowerCase() === path.toLowerCase(),
  );

/**
 * Only shared folders at the top level get a `shared_folder_id`; for other folders, the spread
 * value is false and adds nothing. Size and hashes of a seeded file are provisional until
 * `CloudDrives.read` has run.
 */
function view(drive: Drive, file: CloudFile) {
  const path = pathOf(drive, file);
  return {
    '.tag': isFolder(file) ? 'folder' : 'file',
    id: `id:${file.id}`,
    name: file.name,
    path_lower: path.toLowerCase(),
    path_display: path,
    ...(isFolder(file)
      ? file.isShared && file.parentId === null && { shared_folder_id: file.id }
      : {
          rev: file.version,
          content_hash: file.contentHash,
          size: file.size,
          client_modified: new Date(file.modifiedAt).toISOString(),
        }),
  };
}

type Entries = { entries: object[]; limit: number };
type Listing = 'folder' | 'received';
/** A cursor consists of the listing's name and the next position. */
const page = (listing: Listing, path: string, start: number, { entries, limit }: Entries) =>
  json({
    entries: entries.slice(start, start + limit),
    cursor: Buffer.from(JSON.stringify([listing, path, start + limit])).toString('base64url'),
    has_more: start + limit < entries.length,
  });

function listFolder(drive: Drive, path: string, start = 0): Response {
  if (path === '/') return new Response('The root folder is an empty text.', { status: 400 });
  // Null stands for the top level and undefined for a path that wasn't found, so the two must stay
  // distinct in the checks below.
  const folder = path ? find(drive, path) : null;
  if (folder === undefined) return conflict('path/not_found');
  if (folder && !isFolder(folder)) return conflict('path/not_folder');
  // The top level leaves out shared files, which `listReceived` returns instead, but keeps shared
  // folders. Within a folder, everything is listed.
  const entries = [...drive.values()]
    .filter((file) => file.parentId === (folder?.id ?? null) && (folder || isFolder(file) || !file.isShared))
    .map((file) => view(drive, file));
  return page('folder', path, start, { entries, limit: 20 });
}

/** Like Dropbox, leaves out the size, and the path of files that the user hasn't added to their own folders. */
function listReceived(drive: Drive, start = 0): Response {
  const entries = [...drive.values()]
    .filter((file) => file.isShared && file.parentId === null && !isFolder(file))
    .map((file, index) => {
      const { id, name, path_lower, path_display } = view(drive, file);
      // Entries at even positions count as added to the user's folders and show a path; the others
      // don't. The position is that in the whole list, before it is cut into pages.
      return { id, name, ...(index % 2 === 0 && { path_lower, path_display }) };
    });
  return page('received', '', start, { entries, limit: 20 });
}

const continueListing =
  (listing: Listing, list: (drive: Drive, path: string, start: number) => Response): Handler =>
  (drive, { cursor = '' }) => {
    // A missing cursor is read as an empty array, so its kind is undefined and the call ends as an
    // invalid cursor. The kind also keeps a cursor of one listing from continuing the other.
    const [kind, path, start] = JSON.parse(Buffer.from(cursor, 'base64url').toString() || '[]');
    return kind === listing ? list(drive, path, start) : conflict('cursor/invalid_cursor');
  };

const download: Handler = async (drive, { path }, { call }) => {
  const file = find(drive, path);
  // A refusal of 404 is answered exactly as if the file didn't exist. Other refusals are returned
  // further down with their own status.
  if (!file || file.refusal === 404) return conflict('path/not_found');
  if (isFolder(file)) return conflict('path/not_file');
  if (file.refusal) return json({ error_summary: 'no_permission/..' }, file.refusal);
  const content = await call.service.cloudDrives.read(file);
  return new Response(content?.bytes as BodyInit, { headers: { 'Content-Type': 'application/octet-stream' } });
};

const thumbnail: Handler = async (drive, { path, resource }, { call }) => {
  // The path can be inside `resource` or directly in the arguments. Both thumbnail calls share
  // this handler, so it accepts either form.
  const file = find(drive, (resource as { path?: string } | undefined)?.path ?? path);
  if (!file) return conflict('path/not_found');
  const picture = await call.service.cloudDrives.thumbnail(file);
  if (!picture) return conflict('path/unsupported_image');
  const { bytes, mimeType } = picture;
  return new Response(bytes as BodyInit, { headers: { 'Content-Type': mimeType } });
};

/** "Plan.pdf" becomes "Plan (1).pdf" where that name is taken. */
function freeName(drive: Drive, folder: string, name: string): string {
  const dot = name.lastIndexOf('.');
  // A dot at the very start doesn't begin an ending: '.profile' becomes '.profile (1)'.
  const [stem, ending] = dot > 0 ? [name.slice(0, dot), name.slice(dot)] : [name, ''];
  let free = name;
  // Tries the plain name first and then counts up: if 'Plan.pdf' and 'Plan (1).pdf' exist, the
  // result is 'Plan (2).pdf'. `find` ignores case, so 'plan.pdf' counts as taken, too.
  for (let count = 1; find(drive, `${folder}/${free}`); count += 1) free = `${stem} (${count})${ending}`;
  return free;
}

const upload: Handler = async (drive, { path = '', mode }, given) => {
  const { cloudDrives } = given.call.service;
  const bytes = new Uint8Array(await given.request.arrayBuffer());
  const known = find(drive, path);
  if (known?.refusal === 403 || known?.isReadOnly) return json({ error_summary: 'no_permission/..' }, 403);
  // An id can only refer to an existing file, whereas an unknown path is where a new file is
  // created.
  if (known?.refusal || (path.startsWith('id:') && !known)) return conflict('path/not_found');
  // An update names the version it is based on. If the content has changed since, the versions
  // differ and nothing is written.
  if (known && typeof mode === 'object' && mode.update !== known.version) return conflict('path/conflict');
  // Writes in place, so the file keeps its id, name and folder. With 'add' or no mode, the code
  // goes on to create another file under a free name.
  if (known && (mode === 'overwrite' || typeof mode === 'object')) {
    cloudDrives.write(known, bytes);
    return json(view(drive, known));
  }
  // Splits '/Choir/New.pdf' into the folder '/Choir' and the name 'New.pdf'. For '/New.pdf' the
  // folder is empty, which matches no file, so the parent becomes null: the top level.
  const slash = path.lastIndexOf('/');
  const folder = path.slice(0, slash);
  const file = cloudDrives.add(
    drive,
    {
      id: given.call.database.newId(),
      name: freeName(drive, folder, path.slice(slash + 1)),
      mimeType: path.toLowerCase().endsWith('.pdf') ? 'application/pdf' : 'application/octet-stream',
      parentId: find(drive, folder)?.id ?? null,
      isShared: false,
      modifiedAt: Date.now(),
    },
    bytes,
  );
  return json(view(drive, file));
};

const move: Handler = (drive, { from_path, to_path, autorename }) => {
  // `from_path` and `to_path` are unknown to the type system, hence the conversion to text.
  const file = find(drive, String(from_path));
  if (!file) return conflict('from_lookup/not_found');
  const target = String(to_path);
  const slash = target.lastIndexOf('/');
  const name = target.slice(slash + 1);
  if (!autorename && find(drive, target)) return conflict('to/conflict');
  // Skipped if the name stays the same. Otherwise, a file moved to its own path with `autorename`
  // would find itself there and become 'Plan (1).pdf'.
  if (name !== file.name) file.name = freeName(drive, target.slice(0, slash), name);
  file.parentId = find(drive, target.slice(0, slash))?.id ?? null;
  return json({ metadata: view(drive, file) });
};

/**
 * The keys are the paths after `/dropbox/2/`. These calls take their arguments from a JSON body;
 * those in `fileHandlers` take them from the header.
 */
const handlers: Record<string, Handler> = {
  'check/user': (_drive, { query }) => json({ result: query }),
  'files/list_folder': (drive, { path = '' }) => listFolder(drive, path),
  'files/list_folder/continue': continueListing('folder', listFolder),
  'sharing/list_received_files': (drive) => listReceived(drive),
  'sharing/list_received_files/continue': continueListing('received', (drive, _path, start) =>
    listReceived(drive, start),
  ),
  'files/get_metadata': async (drive, { path }, { call }) => {
    const file = find(drive, path);
    if (!file || file.refusal === 404) return conflict('path/not_found');
    // Generates a seeded file if needed, so that the answer has the real size and hashes instead
    // of the provisional ones.
    await call.service.cloudDrives.read(file);
    return json(view(drive, file));
  },
  'files/move_v2': move,
};

/**
 * Being in this table is what makes a call a file call, so a handler that reads the raw body
 * belongs here.
 */
const fileHandlers: Record<string, Handler> = {
  'files/upload': upload,
  'files/download': download,
  'files/get_thumbnail': thumbnail,
  'files/get_thumbnail_v2': thumbnail,
};

export const dropboxRoutes: Route<'cloudAccounts' | 'cloudDrives'>[] = [
  {
    method: 'POST',
    path: '/dropbox/2/users/get_current_account',
    kind: 'rest',
    // Doesn't use `withDrive`, which would insist on a JSON body, whereas this call must come
    // without a Content-Type.
    handle: ({ call, request }) => {
      if (request.headers.has('content-type')) return wrongType();
      const grant = call.service.cloudAccounts.authorize('dropbox', request.headers.get('authorization'));
      return grant ? json({ email: grant.email }) : json({ error_summary: 'invalid_access_token/..' }, 401);
    },
  },
  ...Object.entries({ ...handlers, ...fileHandlers }).map(
    ([path, handle]): Route<'cloudAccounts' | 'cloudDrives'> => ({
      method: 'POST',
      path: `/dropbox/2/${path}`,
      kind: 'rest',
      handle: withDrive(handle, path in fileHandlers),
    }),
  ),
];
