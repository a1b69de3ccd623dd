/*
 * Keeps small records encrypted in the browser's `localStorage`, under a prefix that separates
 * them from other entries and the iOS setting from the Android one. Writing goes through `seal`,
 * reading through `open`, and the typed getters return undefined for a value of another type.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToUtf8, randomBytes, utf8ToBytes } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { fromBase64, toBase64 } from './base64';
import type { KeyValueStore } from './keyValueStore.types';
import { isIOS } from './platformInfo';
import { readSecret } from './secrets';

const PREFIX = isIOS ? 'mmkv-storage.ios/' : 'mmkv-storage/';
const NONCE_LENGTH = 24;
/**
 * The cipher needs exactly 32 bytes, which the hash gives for a secret of any length.
 */
const encryptionKey = sha256(utf8ToBytes(readSecret('STORAGE_KEY')));

/**
 * The record's name is authenticated too, so a value copied under another key doesn't open.
 */
const cipher = (nonce: Uint8Array, key: string) => xchacha20poly1305(encryptionKey, nonce, utf8ToBytes(key));

function seal(key: string, value: unknown) {
  const nonce = randomBytes(NONCE_LENGTH);
  const sealed = cipher(nonce, key).encrypt(utf8ToBytes(JSON.stringify(value)));
  // The nonce lies in front, where `open` cuts it off again: `true` becomes 4 bytes of JSON, 20
  // with the tag, 44 with the nonce.
  const record = new Uint8Array(NONCE_LENGTH + sealed.length);
  record.set(nonce);
  record.set(sealed, NONCE_LENGTH);
  return toBase64(record);
}

function open(key: string): unknown {
  const stored = window.localStorage.getItem(PREFIX + key);
  if (stored === null) return undefined;
  try {
    const record = fromBase64(stored);
    const opened = cipher(record.subarray(0, NONCE_LENGTH), key).decrypt(record.subarray(NONCE_LENGTH));
    return JSON.parse(bytesToUtf8(opened));
  } catch {
    // Values that are damaged or encrypted with another key count as missing.
    return undefined;
  }
}

export const keyValueStore: KeyValueStore = {
  set: (key, value) => window.localStorage.setItem(PREFIX + key, seal(key, value)),
  getString: (key) => {
    const value = open(key);
    return typeof value === 'string' ? value : undefined;
  },
  getNumber: (key) => {
    const value = open(key);
    return typeof value === 'number' ? value : undefined;
  },
  getBoolean: (key) => {
    const value = open(key);
    return typeof value === 'boolean' ? value : undefined;
  },
  delete: (key) => window.localStorage.removeItem(PREFIX + key),
  getAllKeys: () =>
    Object.keys(window.localStorage)
      .filter((key) => key.startsWith(PREFIX))
      .map((key) => key.slice(PREFIX.length)),
  onExternalChange: (key, listener) => {
    // Browsers send this event only to the other tabs, so a tab's own `set` doesn't call its
    // listener.
    const report = (event: StorageEvent) => event.key === PREFIX + key && listener();
    window.addEventListener('storage', report);
    return () => window.removeEventListener('storage', report);
  },
};
