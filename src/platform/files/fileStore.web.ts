import { rejectWebPage } from '../basics/fetchWithTimeout';
import { isIOS } from '../platformInfo';
import { fileNameOf } from './fileNameOf';
import type { FileStore, StoredFile, TransferOptions } from './fileStore.types';
import { watchTransfer } from './transferWatch';

/** Stored either as a `Blob` or as an `ArrayBuffer`, since no browser handles all files well in one of them. */
interface FileRecord {
  bytes?: ArrayBuffer;
  /**
   * Kept separately because an `ArrayBuffer` has no type of its own, and `toBlob` needs one.
   */
  type?: string;
  blob?: Blob;
  modifiedAt: number;
}

const toBlob = ({ blob, bytes, type }: FileRecord) => blob ?? new Blob([bytes as ArrayBuffer], { type });

const DATABASE = isIOS ? 'tavix-files.ios' : 'tavix-files';
const FILES = 'files';

/**
 * Shared by all operations. Holding the promise, not the connection, lets calls that come during
 * opening wait for the same one.
 */
let database: Promise<IDBDatabase> | undefined;

function openDatabase() {
  database ??= new Promise((resolve, reject) => {
    const request = window.indexedDB.open(DATABASE, 1);
    // The store has no key path, so every `put` must pass the URI as the key.
    request.onupgradeneeded = () => request.result.createObjectStore(FILES);
    request.onsuccess = () => {
      request.result.onclose = () => {
        // The browser may close the connection by itself; the next operation then opens a new one.
        // A failed opening is forgotten likewise, so that it can be tried again.
        database = undefined;
      };
      resolve(request.result);
    };
    request.onerror = () => {
      database = undefined;
      reject(request.error);
    };
  });
  return database;
}

/** Resolves once the transaction has completed. */
async function change(apply: (files: IDBObjectStore) => void) {
  const transaction = (await openDatabase()).transaction(FILES, 'readwrite');
  // `apply` must make its requests synchronously: a transaction completes by itself once it has
  // none pending.
  apply(transaction.objectStore(FILES));
  await new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onerror = () => reject(transaction.error);
    transaction.onabort = () => reject(transaction.error);
  });
}

async function ask<Answer>(question: (files: IDBObjectStore) => IDBRequest<Answer>): Promise<Answer> {
  const request = question((await openDatabase()).transaction(FILES).objectStore(FILES));
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

const toUri = (path: string) => (path.startsWith('/') ? `file://${path}` : path);
const inFolder = (path: string) => {
  const folder = toUri(path).replace(/\/*$/, '/');
  return IDBKeyRange.bound(folder, `${folder}\uffff`);
};
const isFile = (uri: string) => toUri(uri).startsWith('file://');

const findFile = (uri: string) => ask<FileRecord | undefined>((files) => files.get(toUri(uri)));

/** Larger files are stored as blobs: some browsers reject buffers over 127 MB, and are slow with smaller ones. */
const LARGE_FILE = 16_000_000;

const sizeOf = ({ blob, bytes }: FileRecord) => blob?.size ?? bytes?.byteLength ?? 0;

/**
 * Cache of recently written files, since most are read again soon and IndexedDB is slow. Holds small files up to
 * `LARGE_FILE` in total, and one large file.
 */
const recent = new Map<string, FileRecord>();

/**
 * Goes from the newest entry to the oldest and drops small files once the room is used up. With
 * small files of 10, 5 and 4 MB, the last being the newest, the room shrinks from 16 to 12, 7 and
 * then -3 MB, so the one of 10 MB goes. A large file uses no room and stays until another large
 * one is remembered.
 */
function remember(uri: string, record: FileRecord) {
  recent.set(uri, record);
  let room = LARGE_FILE;
  for (const [other, kept] of [...recent].reverse()) {
    const isLarge = sizeOf(kept) > LARGE_FILE;
    if (!isLarge) room -= sizeOf(kept);
    if (isLarge ? other !== uri && sizeOf(record) > LARGE_FILE : room < 0) recent.delete(other);
  }
}

async function findRecord(uri: string) {
  // Only writes fill the cache; a record found in the database isn't added to it.
  const record = recent.get(toUri(uri)) ?? (await findFile(uri));
  if (!record) throw new Error('No such file');
  return record;
}

async function readBlob(uri: string, signal?: AbortSignal) {
  if (isFile(uri)) return toBlob(await findRecord(uri));
  // `fetch` also reads "blob:" and "data:" URLs, so these need no code of their own.
  const response = await fetch(uri, { signal });
  if (!response.ok) {
    throw new Error(`The server answered ${response.status}`);
  }
  return response.blob();
}

/** Returns a copy, because the caller may transfer the buffer to another page. */
async function readBuffer(uri: string, signal?: AbortSignal) {
  const { bytes } = isFile(uri) ? await findRecord(uri) : {};
  return bytes ? bytes.slice(0) : (await readBlob(uri, signal)).arrayBuffer();
}

/**
 * Object URLs given out by `imageUri`, one per file. Each keeps its blob alive until `forget`
 * revokes it.
 */
const imageUrls = new Map<string, string>();

/**
 * Drops cached content and revokes image URLs for the matching files. It doesn't touch the
 * database, so callers change that first.
 */
function forget(isGone: (uri: string) => boolean) {
  for (const uri of recent.keys()) if (isGone(uri)) recent.delete(uri);
  for (const [uri, url] of imageUrls) {
    if (isGone(uri)) {
      URL.revokeObjectURL(url);
      imageUrls.delete(uri);
    }
  }
}

async function keep(path: string, content: Blob | Uint8Array) {
  const uri = toUri(path);
  const size = content instanceof Blob ? content.size : content.length;
  const type = content instanceof Blob ? content.type : '';
  // The record is returned only after the transaction has completed, so a failed write leaves the
  // caches as they were.
  const put = async (kept: Pick<FileRecord, 'blob' | 'bytes'>) => {
    const record: FileRecord = { ...kept, type, modifiedAt: Date.now() };
    await change((files) => files.put(record, uri));
    return record;
  };
  const putBytes = async () =>
    put({ bytes: content instanceof Blob ? await content.arrayBuffer() : new Uint8Array(content).buffer });
  const putBlob = () => put({ blob: content instanceof Blob ? content : new Blob([content as BlobPart]) });
  // Some browsers can't store blobs in private windows.
  const record = await (size > LARGE_FILE ? putBlob().catch(putBytes) : putBytes());
  // Also moves the file to the end of `recent`: setting an existing key in a `Map` would keep its
  // old position, and `remember` takes the order for the age.
  forget((other) => other === uri);
  // A `File` that the user picked can't be read any more after it has changed on disk, so it isn't cached.
  if (!(record.blob instanceof File)) remember(uri, record);
}

async function listFiles(directory: string) {
  const found: StoredFile[] = [];
  const store = (await openDatabase()).transaction(FILES).objectStore(FILES);
  await new Promise<void>((resolve, reject) => {
    const request = store.openCursor(inFolder(directory));
    request.onerror = () => reject(request.error);
    // Runs once for each record, as `continue` fires it again, and a last time with a null cursor.
    request.onsuccess = () => {
      const cursor = request.result;
      if (!cursor) {
        resolve();
        return;
      }
      const uri = String(cursor.key);
      const record: FileRecord = cursor.value;
      found.push({ uri, name: fileNameOf(uri), size: sizeOf(record), modifiedAt: record.modifiedAt });
      cursor.continue();
    };
  });
  return found;
}

/** Uses `XMLHttpRequest`, because `fetch` doesn't report upload progress. */
function transfer(url: string, method: string, body: Blob | null, options: TransferOptions) {
  const watch = watchTransfer(options);
  return new Promise<XMLHttpRequest>((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, url);
    request.responseType = 'blob';
    for (const [name, value] of Object.entries(options.headers ?? {})) {
      request.setRequestHeader(name, value);
    }
    // A request with a body reports the progress of sending, one without a body that of receiving.
    const moving = body ? request.upload : request;
    moving.onprogress = ({ loaded, total }) => watch.onProgress(loaded, total);
    request.onload = () => resolve(request);
    request.onerror = () => reject(new Error('Network request failed'));
    request.onabort = () => reject(new Error('The transfer was ended'));
    watch.signal.addEventListener('abort', () => request.abort());
    request.send(body);
    // An already aborted signal doesn't fire its event again, so it is checked here. This must
    // follow `send`: aborting a request that is merely opened fires no `abort` event, and the
    // promise would never settle.
    if (watch.signal.aborted) request.abort();
  }).finally(watch.stop);
}

const isGood = (status: number) => status >= 200 && status <= 299;

export const fileStore: FileStore = {
  documentDirectory: 'file:///documents/',
  cacheDirectory: 'file:///cache/',
  // Counts the file itself and everything below it as a folder. An empty folder therefore doesn't
  // exist here.
  exists: async (uri) =>
    (await ask((files) => files.count(toUri(uri)))) + (await ask((files) => files.count(inFolder(uri)))) > 0,
  size: async (uri) => (isFile(uri) ? sizeOf(await findRecord(uri)) : (await readBlob(uri)).size),
  list: listFiles,
  write: (uri, content) => keep(uri, typeof content === 'string' ? new Blob([content]) : content),
  readBytes: async (uri, signal) => new Uint8Array(await readBuffer(uri, signal)),
  readPart: async (uri, start, end) => new Uint8Array(await (await readBlob(uri)).slice(start, end).arrayBuffer()),
  readText: async (uri) => (await readBlob(uri)).text(),

  async readBase64(uri, part) {
    const file = await readBlob(uri);
    // `slice` takes an end, not a length: a start of 3 and a length of 6 give the bytes 3 to 8.
    const blob = part ? file.slice(part.start, part.start + part.length) : file;
    return new Promise((resolve, reject) => {
      const reader = new FileReader();
      // Strips the data URL's prefix: "data:text/plain;base64,QUJD" becomes "QUJD". The comma is
      // optional, so a bare "data:" for an empty file gives an empty string.
      reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,?/, ''));
      reader.onerror = () => reject(reader.error);
      reader.readAsDataURL(blob);
    });
  },

  copy: async (from, to) => keep(to, await readBlob(from)),

  async move(from, to) {
    // Otherwise the file would be removed right after being stored under the same address.
    if (toUri(from) !== toUri(to)) {
      await keep(to, await readBlob(from));
      await fileStore.remove(from);
    }
  },

  async remove(path) {
    const uri = toUri(path);
    // Both deletions share a transaction, so a folder is removed either whole or not at all.
    await change((files) => {
      files.delete(uri);
      files.delete(inFolder(uri));
    });
    // The added slash limits this to the folder's content: removing "/a" doesn't forget "/ab".
    forget((other) => other === uri || other.startsWith(uri.replace(/\/*$/, '/')));
  },

  async toFormPart({ uri, name, type }) {
    // Uses stored bytes directly: creating a `Blob` first is slow, since browsers keep blobs in another process.
    const { blob, bytes }: Partial<FileRecord> = isFile(uri) ? await findRecord(uri) : { blob: await readBlob(uri) };
    // The type comes from the caller and replaces the stored one.
    return new File([(blob ?? bytes) as BlobPart], name, { type });
  },

  async imageUri(path) {
    if (!isFile(path)) return path;
    const uri = toUri(path);
    // A file that was shown before keeps its URL, so the picture isn't read again.
    const url = imageUrls.get(uri) ?? URL.createObjectURL(await readBlob(uri));
    imageUrls.set(uri, url);
    return url;
  },

  async download(url, uri, options = {}) {
    const { status } = await fileStore.fetchFile(url, () => uri, options);
    if (!isGood(status)) throw new Error(`The server answered ${status}`);
  },

  async fetchFile(url, pathFor, options = {}) {
    const request = await transfer(url, options.method ?? 'GET', null, options);
    const { status, response } = request;
    const mimeType = request.getResponseHeader('Content-Type') ?? '';
    if (isGood(status)) rejectWebPage(mimeType);
    const filePath = pathFor(mimeType);
    if (isGood(status)) await keep(filePath, response);
    // Bad responses have a body too, but since it isn't saved, their size is given as 0.
    return { status, mimeType, filePath, size: isGood(status) ? response.size : 0 };
  },

  async putFile(url, uri, headers = {}, options = {}) {
    // `headers` comes after the spread, so the argument replaces any headers in `options`.
    const { status, response } = await transfer(url, options.method ?? 'PUT', await readBlob(uri), {
      ...options,
      headers,
    });
    // `transfer` receives responses as blobs, so the text has to be decoded here.
    const body = await new Response(response).text();
    if (isGood(status)) rejectWebPage(body);
    return { status, body };
  },
};
