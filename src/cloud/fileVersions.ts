import { md5 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { fileStore } from '@/platform/files/fileStore';
import type { CloudProvider } from '@/services/rest/cloudTokens';

const DROPBOX_BLOCK = 4 * 1024 * 1024;

const contentHashes: Record<CloudProvider, (content: Uint8Array) => string> = {
  google: (content) => bytesToHex(md5(content)),
  dropbox(content) {
    const sum = sha256.create();
    for (let start = 0; start < content.length; start += DROPBOX_BLOCK) {
      sum.update(sha256(content.subarray(start, start + DROPBOX_BLOCK)));
    }
    return bytesToHex(sum.digest());
  },
};

/** Hashes a local file in the same way as the drive. Resolves to an empty string if the file can't be read. */
export const versionOf = (uri: string, service: CloudProvider) =>
  fileStore.readBytes(uri).then(contentHashes[service], () => '');

/** Named after the HTTP status "Precondition Failed". */
export const NEWER_VERSION = '412';
/** The file in the drive changed during the upload. */
export const CONFLICT = 'conflict';

/** Throws if the file in the drive has an unknown version, because someone else has changed it. */
export function checkVersion(held: string, known: string[]) {
  if (!known.includes(held)) throw Object.assign(new Error('The drive has a newer version'), { code: NEWER_VERSION });
}
