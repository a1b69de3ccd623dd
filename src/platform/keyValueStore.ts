import { Paths } from 'expo-file-system';
import { createMMKV } from 'react-native-mmkv';
import type { KeyValueStore } from './keyValueStore.types';
import { isIOS } from './platformInfo';
import { readSecret } from './secrets';

const documents = Paths.document.uri.replace(/^file:\/\//, '').replace(/\/$/, '');
// On iOS the documents folder is shown to the user, so the records lie beside it.
const path = isIOS
  ? `${documents.replace(/\/Documents$/, '/Library')}/Application Support/mmkvStorage`
  : `${documents}/mmkvStorage`;

const storage = createMMKV({
  id: 'mmkv-storage',
  path,
  encryptionKey: readSecret('STORAGE_KEY'),
  // The shorter kind takes 16 characters at most, and the key has 25.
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
  // A phone runs the app once.
  onExternalChange: () => () => {},
};
