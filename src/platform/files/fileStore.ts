/*
 * Implements the file store on phones with `expo-file-system`. Each path passes through `toUri`,
 * so that addresses saved before an iOS update still lead to the right file, and writers get their
 * target from `freshFile`, which clears the place first. Transfers run under `watchTransfer`,
 * which supplies their signal and progress callback and is stopped in a `finally` block.
 * `fetchFile` streams to a temporary file and moves it into place once it is complete.
 */
import { fetch } from 'expo/fetch';
import { Directory, File, FileMode, Paths, UploadType } from 'expo-file-system';
import { EncodingType, readAsStringAsync } from 'expo-file-system/legacy';
import { rejectWebPage } from '../basics/fetchWithTimeout';
import { isWebUrl } from '../basics/isWebUrl';
import type { FileStore, StoredFile } from './fileStore.types';
import './formNames';
import { watchTransfer } from './transferWatch';

/**
 * The app's container folder at the start of a URI, or an empty string for URIs without one, which
 * `toUri` then leaves as they are.
 */
const homeOf = (uri: string) => uri.match(/^file:.*\/Containers\/Data\/Application\/[^/]+\//)?.[0] ?? '';
const home = homeOf(Paths.document.uri);

/** On iOS, every app update moves the app's files to a new folder, so saved paths are mapped to the current one. */
const toUri = (path: string) => {
  // Bare paths get their scheme first, since `homeOf` only matches URIs that start with "file:".
  // With a current container B, "/x/Containers/Data/Application/A/Documents/a.pdf" becomes B's
  // "Documents/a.pdf".
  const uri = path.startsWith('/') ? `file://${path}` : path;
  const oldHome = homeOf(uri);
  return oldHome ? home + uri.slice(oldHome.length) : uri;
};
const fileAt = (path: string) => new File(toUri(path));

/**
 * Prepares a place for a new file: its folders exist afterwards and an old file is gone, but the
 * file itself isn't created. Callers must therefore have finished with the old content.
 */
function freshFile(uri: string) {
  const file = fileAt(uri);
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  if (file.exists) file.delete();
  return file;
}

const listFolder = (directory: Directory): StoredFile[] =>
  directory
    .list()
    .flatMap((entry) =>
      entry instanceof Directory
        ? listFolder(entry)
        : [{ uri: entry.uri, name: entry.name, size: entry.size, modifiedAt: entry.modificationTime ?? 0 }],
    );

/** Writes in chunks, so that a large file is never in memory as a whole. */
async function writeStream(file: File, content: ReadableStream<Uint8Array>, onProgress: (received: number) => void) {
  // `freshFile` only clears the place, so the file must be created before it can be written to.
  file.create();
  const reader = content.getReader();
  const writer = file.writableStream().getWriter();
  let received = 0;
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      // Waiting for each write keeps the download from running ahead of the disk and piling up in
      // memory.
      await writer.write(piece.value);
      received += piece.value.length;
      onProgress(received);
    }
  } finally {
    // Also runs when reading fails, so that the file isn't left open when the caller removes it.
    await writer.close();
  }
  return received;
}

/** Makes the names of partial downloads unique. */
let lastPart = 0;

export const fileStore: FileStore = {
  documentDirectory: Paths.document.uri.replace(/\/*$/, '/'),
  cacheDirectory: Paths.cache.uri.replace(/\/*$/, '/'),
  exists: async (uri) => Paths.info(toUri(uri)).exists,
  size: async (uri) => fileAt(uri).size,

  async list(path) {
    const directory = new Directory(toUri(path));
    // A missing folder counts as an empty one.
    return directory.exists ? listFolder(directory) : [];
  },

  async write(uri, content) {
    const file = freshFile(uri);
    file.create();
    file.write(content instanceof Blob ? new Uint8Array(await new Response(content).arrayBuffer()) : content);
  },

  readBytes: (uri) => fileAt(uri).bytes(),
  async readPart(uri, start, end) {
    const reader = fileAt(uri).open(FileMode.ReadOnly);
    try {
      reader.offset = start;
      // The second place is exclusive: from 100 to 150, this reads 50 bytes starting at offset
      // 100.
      return reader.readBytes(end - start);
    } finally {
      reader.close();
    }
  },
  readText: (uri) => fileAt(uri).text(),
  readBase64(uri, part) {
    const file = fileAt(uri);
    if (!part) return file.base64();
    return readAsStringAsync(file.uri, { encoding: EncodingType.Base64, position: part.start, length: part.length });
  },

  async copy(from, to) {
    // Without this check, `freshFile` would delete the source before it is copied. The comparison
    // uses mapped URIs, so two spellings of one place are recognised.
    if (toUri(from) === toUri(to)) return;
    if (isWebUrl(from)) return fileStore.download(from, to);
    const target = freshFile(to);
    if (from.startsWith('data:')) {
      target.create();
      // Takes everything after the first comma as base64, so the data URL must be encoded that
      // way.
      target.write(from.slice(from.indexOf(',') + 1), { encoding: 'base64' });
    } else {
      await fileAt(from).copy(target);
    }
  },

  async move(from, to) {
    // As in `copy`, moving a file onto itself must do nothing, or `freshFile` would delete it.
    if (toUri(from) !== toUri(to)) await fileAt(from).move(freshFile(to));
  },

  async remove(uri) {
    // Files and folders need different classes for deletion, so the kind is looked up first.
    const { exists, isDirectory } = Paths.info(toUri(uri));
    if (exists) (isDirectory ? new Directory(toUri(uri)) : fileAt(uri)).delete();
  },

  // React Native's `FormData` takes a record with the file's URI and reads the file while sending. It requires a type.
  toFormPart: async ({ uri, name, type }) =>
    ({ uri: toUri(uri), name, type: type || 'application/octet-stream' }) as unknown as Blob,
  imageUri: async (uri) => toUri(uri),

  async download(url, uri, options = {}) {
    const watch = watchTransfer(options);
    try {
      // Not with `downloadFileAsync`: on Android, that gives up after ten seconds without data.
      const task = File.createDownloadTask(url, freshFile(uri), {
        headers: options.headers,
        sessionType: 'foreground',
        signal: watch.signal,
        onProgress: ({ bytesWritten, totalBytes }) => watch.onProgress(bytesWritten, totalBytes),
      });
      await task.downloadAsync();
    } finally {
      watch.stop();
    }
  },

  async fetchFile(url, pathFor, options = {}) {
    const watch = watchTransfer(options);
    try {
      const { method, headers } = options;
      const response = await fetch(url, { method, headers, signal: watch.signal });
      const mimeType = response.headers.get('Content-Type') ?? '';
      // Proxies and sign-in pages can answer with a good status. Bad responses aren't checked,
      // since the caller gets their status and nothing is saved.
      if (response.ok) rejectWebPage(mimeType);
      // Called for bad responses too, as the result includes a path in either case.
      const filePath = pathFor(mimeType);
      let size = 0;
      if (response.ok && response.body) {
        // Stays 0 when the server doesn't state a length, so progress may be reported without a
        // known total.
        const total = Number(response.headers.get('Content-Length') ?? 0);
        // Download to a temporary name first, because the existing file may be in use, such as by an upload.
        const part = `${filePath}.${++lastPart}`;
        try {
          size = await writeStream(freshFile(part), response.body, (received) => watch.onProgress(received, total));
          await fileStore.move(part, filePath);
        } finally {
          // Deletes the partial file after a failure. After a successful move there is nothing
          // left under this name, and `remove` does nothing.
          await fileStore.remove(part);
        }
      }
      return { status: response.status, mimeType, filePath, size };
    } finally {
      watch.stop();
    }
  },

  async putFile(url, uri, headers = {}, options = {}) {
    const watch = watchTransfer(options);
    try {
      const { status, body } = await fileAt(uri).upload(url, {
        httpMethod: options.method ?? 'PUT',
        uploadType: UploadType.BINARY_CONTENT,
        headers,
        signal: watch.signal,
        onProgress: ({ bytesSent, totalBytes }) => watch.onProgress(bytesSent, totalBytes),
      });
      // Checks the body itself here, not a content type. Statuses from 300 are left to the caller.
      if (status < 300) rejectWebPage(body);
      return { status, body };
    } finally {
      watch.stop();
    }
  },
};
