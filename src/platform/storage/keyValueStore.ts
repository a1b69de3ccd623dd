import { Paths } from 'expo-file-system';
import { createMMKV } from 'react-native-mmkv';
import { isIOS } from '../platformInfo';
import { readSecret } from '../settings/secrets';
import type { KeyValueStore } from './keyValueStore.types';

const documents = Paths.document.uri.replace(/^file:\/\//, '').replace(/\/$/, '');
// On iOS, users can see the documents folder in the Files app, so the storage is placed next to it.
const path = isIOS
  ? `${documents.replace(/\/Documents$/, '/Library')}/Application Support/mmkvStorage`
  : `${documents}/mmkvStorage`;

const storage = createMMKV({
  id: 'mmkv-storage',
  path,
  encryptionKey: readSecret('STORAGE_KEY'),
  // AES-128 only allows keys of up to 16 characters, and ours has 25.
  encryptionType: 'AES-256',
});

export const keyValueStore: KeyValueStore = {
  set: (key, value) => storage.set(key, value),
  getString: (key) => storage.getString(key),
  getNumber: (key) => storage.getNumber(key),
  getBoolean: (key) => storage.getBoolean(key),
  delete: (key) => {
    storage.remove(key);
  },
  getAllKeys: () => storage.getAllKeys(),
  // Phones run only one instance of the app.
  onExternalChange: () => () => {},
};
