import { getLocales } from 'expo-localization';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { ListLanguages } from './changeLanguageModalService';

export const getDeviceLanguageCode = () => getLocales()[0]?.languageCode ?? '';

export const getLanguageLabel = (code: string) => ListLanguages.find((language) => language.code === code)?.label;

export const checkSupportedLanguage = () => getLanguageLabel(getDeviceLanguageCode()) !== undefined;

/** Never suggests the device's language again. */
export const ignoreShowModalSwitchLanguage = () => LocalStorageService.save(StorageKey.showSwitchLanguageModal, false);
