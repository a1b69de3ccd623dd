import type { LanguageDetectorAsyncModule } from 'i18next';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';

/** Uses the language that the user has chosen in the app, never the device's own. */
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
      // The language still applies until the app closes.
    }
  },
};
