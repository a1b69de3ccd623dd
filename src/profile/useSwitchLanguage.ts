/*
 * Opens the language suggestion a few seconds after the screen settles, unless one of the checks
 * in the effect stops it. The languages and the stored answer are read again on every render, and
 * a change in any of them restarts the wait.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { isProduction } from '@/platform/settings/configuration';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { checkSupportedLanguage, getDeviceLanguageCode } from './deviceLanguage';
import { ModalSwitchLanguageService } from './modalSwitchLanguageService';

const SUGGESTION_DELAY_MS = 3000;

/** Suggests the device's language until the user has answered once. */
export function useSwitchLanguage() {
  const { language } = useTranslation().i18n;
  const deviceLanguage = getDeviceLanguageCode();
  // Only an explicit false turns the suggestion off; undefined would leave it on.
  const isSuggestionEnabled = LocalStorageService.getBoolean(StorageKey.showSwitchLanguageModal) !== false;

  useEffect(() => {
    if (isProduction || !isSuggestionEnabled || !checkSupportedLanguage() || language === deviceLanguage) return;
    const timer = setTimeout(ModalSwitchLanguageService.open, SUGGESTION_DELAY_MS);
    // Without this, a suggestion could still open after the language has changed or the component
    // has unmounted.
    return () => clearTimeout(timer);
  }, [language, deviceLanguage, isSuggestionEnabled]);
}
