import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToUtf8, randomBytes, utf8ToBytes } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { fromBase64, toBase64 } from './base64';

const NONCE_LENGTH = 24;

/** Encrypts values for a storage that anybody can read. Each is bound to its key, so that none can pass for another. */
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

    /** Throws when the record was sealed with another secret or for another key, or is damaged. */
    open(key: string, sealed: string): unknown {
      const record = fromBase64(sealed);
      const opened = cipher(record.subarray(0, NONCE_LENGTH), key).decrypt(record.subarray(NONCE_LENGTH));
      return JSON.parse(bytesToUtf8(opened));
    },
  };
}
