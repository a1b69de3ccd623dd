import type { LanguageDetectorAsyncModule } from 'i18next';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';

/** The language is the user's choice on this device; the device's own language is only ever offered. */
export const storedLanguageDetector: LanguageDetectorAsyncModule = {
  type: 'languageDetector',
  async: true,
  init: () => {},
  detect: async () => {
    try {
      return LocalStorageService.getString(StorageKey.languageKey) ?? 'en';
    } catch {
      return undefined;
    }
  },
  cacheUserLanguage: async (language) => {
    try {
      LocalStorageService.save(StorageKey.languageKey, language);
    } catch {
      // The language holds for this run all the same.
    }
  },
};
