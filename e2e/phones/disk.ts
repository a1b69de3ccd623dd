/** Simulates the phone's file system in a folder, with the paths and rules of Android or iOS. */

import fs from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';

const homes: Record<string, Record<'documents' | 'caches', string>> = {
  android: { documents: '/data/user/0/com.tavix.mobile/files/', caches: '/data/user/0/com.tavix.mobile/cache/' },
  ios: {
    documents: '/var/mobile/Containers/Data/Application/A1/Documents/',
    caches: '/var/mobile/Containers/Data/Application/A1/Library/Caches/',
  },
};

/** Android's public folder for downloads. */
const DOWNLOADS = '/sdcard/Download';

/** Photos that were taken for a file input in an Android web view. */
const PHOTOS = 'file:///sdcard/Android/data/com.tavix.mobile/files/';

/** Name of a bundled file on Android, where it is a resource. */
const resourceName = (path: string) =>
  path
    .replace(/(@\dx)?\.\w+$/, '')
    .toLowerCase()
    .replaceAll('/', '_')
    .replace(/[^a-z0-9_]/g, '');

export function createDisk(platform: string, root = fs.mkdtempSync(join(tmpdir(), 'tavix-phone-'))) {
  const { documents, caches } = homes[platform];
  for (const folder of [documents, caches, DOWNLOADS, '/assets']) fs.mkdirSync(root + folder, { recursive: true });
  // iOS reads bundled files directly.
  for (const folder of ['build', 'src']) {
    const link = `${root}/assets/${folder}`;
    if (!fs.existsSync(link)) fs.symlinkSync(resolve(folder), link);
  }

  /**
   * Converts a file URL to a path on this machine. Like both systems, rejects URLs that aren't escaped or contain a
   * query or fragment.
   */
  function pathOf(url: string) {
    if (!/^file:\/(?:%[\da-f]{2}|[\w./~!$&'()*+,;=:@-])*$/i.test(url)) throw new Error(`Not the URL of a file: ${url}`);
    return root + decodeURIComponent(new URL(url).pathname);
  }
  const find = (path: string) => fs.statSync(path, { throwIfNoEntry: false });
  const refuse = (reason: string): never => {
    throw new Error(reason);
  };

  return {
    documents: `file://${documents}`,
    caches: `file://${caches}`,
    pathOf,

    info(url: string) {
      const found = find(pathOf(url));
      return { exists: !!found, isDirectory: found?.isDirectory() ?? null };
    },
    size: (url: string) => find(pathOf(url))?.size ?? null,
    modifiedAt: (url: string) => find(pathOf(url))?.mtimeMs ?? null,
    list: (folder: string) =>
      fs.readdirSync(pathOf(folder), { withFileTypes: true }).map((entry) => ({
        isDirectory: entry.isDirectory(),
        uri: `${folder.replace(/\/*$/, '/')}${encodeURIComponent(entry.name)}${entry.isDirectory() ? '/' : ''}`,
      })),

    makeFolder(url: string, { intermediates, idempotent }: { intermediates?: boolean; idempotent?: boolean }) {
      const path = pathOf(url);
      if (find(path)) return idempotent || refuse('It already exists');
      return fs.mkdirSync(path, { recursive: intermediates });
    },
    makeFile(url: string) {
      if (find(pathOf(url))) refuse('It already exists');
      fs.writeFileSync(pathOf(url), '');
    },
    remove(url: string) {
      if (!find(pathOf(url))) refuse('The path does not exist');
      fs.rmSync(pathOf(url), { recursive: true });
    },

    read(url: string, start = 0, length = Number.POSITIVE_INFINITY) {
      return fs.readFileSync(pathOf(url)).subarray(start, start + length);
    },
    write(url: string, content: string | Uint8Array, isBase64 = false) {
      fs.writeFileSync(pathOf(url), content as string, isBase64 ? 'base64' : undefined);
    },
    append: (url: string, bytes: Uint8Array) => fs.appendFileSync(pathOf(url), bytes),

    /** Copies a file into a folder or to a new name. Like both systems, never overwrites a file. */
    copy(from: string, to: string, isFolder: boolean) {
      const name = decodeURIComponent(from.slice(from.lastIndexOf('/') + 1));
      const target = isFolder ? join(pathOf(to), name) : pathOf(to);
      if (!find(dirname(target))) refuse('The destination path does not exist');
      if (find(target)) refuse('Destination already exists');
      fs.copyFileSync(pathOf(from), target);
    },

    /** Copies a bundled file to the cache folder and returns its URL. */
    extractAsset(name: string, type: string) {
      const pictures = fs.readdirSync('src/assets', { recursive: true }).map((path) => `src/assets/${path}`);
      const path = ['build/viewer-page.html', ...pictures].find(
        (candidate) => resourceName(candidate) === name && candidate.endsWith(type),
      );
      if (!path) return refuse(`Nothing in the package is called ${name}`);
      const copy = `${caches}ExponentAsset-${name}.${type}`;
      fs.copyFileSync(path, root + copy);
      return `file://${copy}`;
    },

    /** Copies a file from this machine to where another app or the file picker would put it. Returns its URL. */
    receive(path: string, folder: string) {
      const uri = `${folder}${encodeURIComponent(path.slice(path.lastIndexOf('/') + 1))}`;
      fs.mkdirSync(dirname(pathOf(uri)), { recursive: true });
      fs.copyFileSync(path, pathOf(uri));
      return uri;
    },
    photograph(path: string) {
      const photo = `${PHOTOS}image-1.jpg`;
      fs.mkdirSync(pathOf(PHOTOS), { recursive: true });
      fs.copyFileSync(path, pathOf(photo));
      return pathOf(photo);
    },
    hasPhotos: () => fs.readdirSync(pathOf(PHOTOS)).length > 0,
    downloads: () => fs.readdirSync(root + DOWNLOADS),
    throwAway: () => fs.rmSync(root, { recursive: true }),
  };
}

export type Disk = ReturnType<typeof createDisk>;
