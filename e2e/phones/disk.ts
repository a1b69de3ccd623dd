/** The phone's files: a folder of this machine, reached by the addresses and under the rules of the phone's system. */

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

/** Where people of an Android phone find what they have downloaded. */
const DOWNLOADS = '/sdcard/Download';

/** What is photographed for a page in one of Android's web views lies there. */
const PHOTOS = 'file:///sdcard/Android/data/com.tavix.mobile/files/';

/** Android knows the files in the app's package by such names only. */
const resourceName = (path: string) =>
  path
    .replace(/(@\dx)?\.\w+$/, '')
    .toLowerCase()
    .replaceAll('/', '_')
    .replace(/[^a-z0-9_]/g, '');

export function createDisk(platform: string) {
  const root = fs.mkdtempSync(join(tmpdir(), 'tavix-phone-'));
  const { documents, caches } = homes[platform];
  for (const folder of [documents, caches, DOWNLOADS, '/assets']) fs.mkdirSync(root + folder, { recursive: true });
  // An iPhone reads the package's files in place.
  for (const folder of ['build', 'src']) fs.symlinkSync(resolve(folder), `${root}/assets/${folder}`);

  /** Of this machine. Both systems refuse what isn't escaped, and questions and marks have no place in a file's address. */
  function pathOf(address: string) {
    if (!/^file:\/(?:%[\da-f]{2}|[\w./~!$&'()*+,;=:@-])*$/i.test(address))
      throw new Error(`No file's address: ${address}`);
    return root + decodeURIComponent(new URL(address).pathname);
  }
  const find = (path: string) => fs.statSync(path, { throwIfNoEntry: false });
  const refuse = (reason: string): never => {
    throw new Error(reason);
  };

  return {
    documents: `file://${documents}`,
    caches: `file://${caches}`,
    pathOf,

    info(address: string) {
      const found = find(pathOf(address));
      return { exists: !!found, isDirectory: found?.isDirectory() ?? null };
    },
    size: (address: string) => find(pathOf(address))?.size ?? null,
    modifiedAt: (address: string) => find(pathOf(address))?.mtimeMs ?? null,
    list: (folder: string) =>
      fs.readdirSync(pathOf(folder), { withFileTypes: true }).map((entry) => ({
        isDirectory: entry.isDirectory(),
        uri: `${folder.replace(/\/*$/, '/')}${encodeURIComponent(entry.name)}${entry.isDirectory() ? '/' : ''}`,
      })),

    makeFolder(address: string, { intermediates, idempotent }: { intermediates?: boolean; idempotent?: boolean }) {
      const path = pathOf(address);
      if (find(path)) return idempotent || refuse('It already exists');
      return fs.mkdirSync(path, { recursive: intermediates });
    },
    makeFile(address: string) {
      if (find(pathOf(address))) refuse('It already exists');
      fs.writeFileSync(pathOf(address), '');
    },
    remove(address: string) {
      if (!find(pathOf(address))) refuse('The path does not exist');
      fs.rmSync(pathOf(address), { recursive: true });
    },

    read(address: string, start = 0, length = Number.POSITIVE_INFINITY) {
      return fs.readFileSync(pathOf(address)).subarray(start, start + length);
    },
    write(address: string, content: string | Uint8Array, isBase64 = false) {
      fs.writeFileSync(pathOf(address), content as string, isBase64 ? 'base64' : undefined);
    },
    append: (address: string, bytes: Uint8Array) => fs.appendFileSync(pathOf(address), bytes),

    /** Into a folder, or as the named file; neither system writes over another. */
    copy(from: string, to: string, isFolder: boolean) {
      const name = decodeURIComponent(from.slice(from.lastIndexOf('/') + 1));
      const target = isFolder ? join(pathOf(to), name) : pathOf(to);
      if (!find(dirname(target))) refuse('The destination path does not exist');
      if (find(target)) refuse('Destination already exists');
      fs.copyFileSync(pathOf(from), target);
    },

    /** What the package holds under that name, as a file of its own. */
    extractAsset(name: string, type: string) {
      const pictures = fs.readdirSync('src/assets', { recursive: true }).map((path) => `src/assets/${path}`);
      const path = ['build/viewer-page.html', ...pictures].find(
        (candidate) => resourceName(candidate) === name && candidate.endsWith(type),
      );
      if (!path) return refuse(`Nothing in the package is called ${name}`);
      fs.copyFileSync(path, `${root}${caches}${name}.${type}`);
      return `file://${caches}${name}.${type}`;
    },

    /** A file of this machine, in the place where another app or the system's picker leaves it. */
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
