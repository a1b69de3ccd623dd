import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToUtf8, randomBytes, utf8ToBytes } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { fromBase64, toBase64 } from '../basics/base64';

const NONCE_LENGTH = 24;

/** Encrypts values for storage that others can read. A value can't be decrypted under another value's key name. */
export function createSealedValues(secret: string) {
  const encryptionKey = sha256(utf8ToBytes(secret));
  const cipher = (nonce: Uint8Array, key: string) => xchacha20poly1305(encryptionKey, nonce, utf8ToBytes(key));

  return {
    seal(key: string, value: unknown): string {
      const nonce = randomBytes(NONCE_LENGTH);
      const sealed = cipher(nonce, key).encrypt(utf8ToBytes(JSON.stringify(value)));
      const record = new Uint8Array(NONCE_LENGTH + sealed.length);
      record.set(nonce);
      record.set(sealed, NONCE_LENGTH);
      return toBase64(record);
    },

    /** Throws if the value is damaged, or was encrypted with another secret or for another key name. */
    open(key: string, sealed: string): unknown {
      const record = fromBase64(sealed);
      const opened = cipher(record.subarray(0, NONCE_LENGTH), key).decrypt(record.subarray(NONCE_LENGTH));
      return JSON.parse(bytesToUtf8(opened));
    },
  };
}
