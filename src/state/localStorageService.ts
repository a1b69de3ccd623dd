import { keyValueStore } from '@/platform/keyValueStore';
import { reportError } from '@/platform/reportError';

export const StorageKey = {
  notifyUploadOrg: 'tavix:notify-upload-org-key',
  removeDocumentUploadFromDrive: 'tavix:remove-document-upload-from-drive',
  isDontShowModelWarningRedactionChange: 'tavix:dont-show-model-warning-redaction-change',
  isRedactionMode: 'tavix:is-redaction-mode',
  dataUploadBackground: 'tavix:data-upload-background',
  dataAnnotationUploadBackground: 'tavix:data-annotation-upload-background',
  dataFormFieldUploadBackground: 'tavix:data-form-field-upload-background',
  unopenedFiles: 'tavix:unopened-files',
  openingViewerByShareExtension: 'tavix:opening-viewer-by-share-extension',
  isShowAutoSync: 'tavix:is-show-auto-sync',
  languageKey: 'tavix:language-key',
  showSwitchLanguageModal: 'tavix:show-switch-language-modal',
  unsentChanges: 'tavix:unsent-changes',
  tavixUserId: 'tavix:userId',
  tavixUserEmail: 'tavix:userEmail',
  tavixUserName: 'tavix:userName',
} as const;
export type StorageKey = (typeof StorageKey)[keyof typeof StorageKey];

interface ReportedUser {
  userId?: string;
  userEmail?: string;
  userName?: string;
}

const choicesOfUser = [
  StorageKey.notifyUploadOrg,
  StorageKey.removeDocumentUploadFromDrive,
  StorageKey.isDontShowModelWarningRedactionChange,
  StorageKey.isRedactionMode,
];

/** Small flags and pending work of this device, readable at any moment. */
export const LocalStorageService = {
  /** Where the device is full, whoever saves goes on without. */
  save(key: StorageKey, value: string | boolean) {
    try {
      keyValueStore.set(key, value);
    } catch (error) {
      reportError(error);
    }
  },
  getBoolean: (key: StorageKey) => keyValueStore.getBoolean(key),
  getString: (key: StorageKey) => keyValueStore.getString(key),
  /** Another tab has written; returns what ends the listening. */
  onExternalChange: (key: StorageKey, listener: () => void) => keyValueStore.onExternalChange(key, listener),

  removeAllKeyWhenSignOut() {
    choicesOfUser.forEach(keyValueStore.delete);
    LocalStorageService.removeSentryUser();
  },

  removeRedactionMode: () => keyValueStore.delete(StorageKey.isRedactionMode),

  /** Whom the reporters name from the first moment of the next run. */
  saveSentryUser({ userId, userEmail, userName }: ReportedUser) {
    const entries = [
      [StorageKey.tavixUserId, userId],
      [StorageKey.tavixUserEmail, userEmail],
      [StorageKey.tavixUserName, userName],
    ] as const;
    for (const [key, value] of entries) {
      if (value !== undefined && value !== keyValueStore.getString(key)) LocalStorageService.save(key, value);
    }
  },

  removeSentryUser() {
    [StorageKey.tavixUserId, StorageKey.tavixUserEmail, StorageKey.tavixUserName].forEach(keyValueStore.delete);
  },
};
