/*
 * Wraps the calls to the key-value store in async functions, since redux-persist expects storage
 * methods that return promises.
 */
import { keyValueStore } from '@/platform/storage/keyValueStore';

/** Storage adapter for redux-persist. */
export const reduxLocalStorage = {
  setItem: async (key: string, value: string) => {
    keyValueStore.set(key, value);
    return true;
  },
  getItem: async (key: string) => keyValueStore.getString(key),
  removeItem: async (key: string) => keyValueStore.delete(key),
};
