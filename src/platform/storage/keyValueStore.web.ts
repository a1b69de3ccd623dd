/*
 * Implements the key-value store on localStorage, sealing each value before it is written and
 * opening it when it is read. Key names stay readable behind a prefix, which tells these entries
 * from others of the same origin and allows listing them. A getter returns undefined if the entry
 * is missing, can't be opened or holds another type.
 */
import { isIOS } from '../platformInfo';
import { readSecret } from '../settings/secrets';
import type { KeyValueStore } from './keyValueStore.types';
import { createSealedValues } from './sealedValues';

const PREFIX = isIOS ? 'mmkv-storage.ios/' : 'mmkv-storage/';
const sealedValues = createSealedValues(readSecret('STORAGE_KEY'));

function open(key: string): unknown {
  const stored = window.localStorage.getItem(PREFIX + key);
  if (stored === null) return undefined;
  try {
    // Takes the key without the prefix, just as sealing does. The name is bound to the value, so
    // the two must match.
    return sealedValues.open(key, stored);
  } catch {
    // Values that are damaged or encrypted with another key count as missing.
    return undefined;
  }
}

export const keyValueStore: KeyValueStore = {
  set: (key, value) => window.localStorage.setItem(PREFIX + key, sealedValues.seal(key, value)),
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
    // Browsers send this event to the other tabs, not to the one that made the change.
    const report = (event: StorageEvent) => event.key === PREFIX + key && listener();
    window.addEventListener('storage', report);
    return () => window.removeEventListener('storage', report);
  },
};
