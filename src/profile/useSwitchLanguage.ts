import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { isProduction } from '@/platform/configuration';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { checkSupportedLanguage, getDeviceLanguageCode } from './deviceLanguage';
import { ModalSwitchLanguageService } from './modalSwitchLanguageService';

const OFFER_DELAY = 3000;

/** Offers the device's language, until the person has answered once. */
export function useSwitchLanguage() {
  const { language } = useTranslation().i18n;
  const deviceLanguage = getDeviceLanguageCode();
  const isOfferOpen = LocalStorageService.getBoolean(StorageKey.showSwitchLanguageModal) !== false;

  useEffect(() => {
    if (isProduction || !isOfferOpen || !checkSupportedLanguage() || language === deviceLanguage) return;
    const timer = setTimeout(ModalSwitchLanguageService.open, OFFER_DELAY);
    return () => clearTimeout(timer);
  }, [language, deviceLanguage, isOfferOpen]);
}
