import { keyValueStore } from '@/platform/storage/keyValueStore';
import { reportError } from '@/platform/telemetry/reportError';

export const StorageKey = {
  notifyUploadOrg: 'tavix:notify-upload-org-key',
  removeDocumentUploadFromDrive: 'tavix:remove-document-upload-from-drive',
  isDontShowModelWarningRedactionChange: 'tavix:dont-show-model-warning-redaction-change',
  isRedactionMode: 'tavix:is-redaction-mode',
  dataUploadBackground: 'tavix:data-upload-background',
  dataAnnotationUploadBackground: 'tavix:data-annotation-upload-background',
  dataFormFieldUploadBackground: 'tavix:data-form-field-upload-background',
  unopenedFiles: 'tavix:unopened-files',
  invitation: 'tavix:invitation',
  openingViewerByShareExtension: 'tavix:opening-viewer-by-share-extension',
  isShowAutoSync: 'tavix:is-show-auto-sync',
  clockDifference: 'tavix:clock-difference',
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

/** Flags and pending work stored on this device, with synchronous access. */
export const LocalStorageService = {
  /** Ignores errors, such as a full disk, so that the caller can go on. */
  save(key: StorageKey, value: string | boolean) {
    try {
      keyValueStore.set(key, value);
    } catch (error) {
      reportError(error);
    }
  },
  getBoolean: (key: StorageKey) => keyValueStore.getBoolean(key),
  getString: (key: StorageKey) => keyValueStore.getString(key),
  /** Subscribes to changes made by another browser tab. Returns the unsubscribe function. */
  onExternalChange: (key: StorageKey, listener: () => void) => keyValueStore.onExternalChange(key, listener),

  removeAllKeyWhenSignOut() {
    choicesOfUser.forEach(keyValueStore.delete);
    LocalStorageService.removeSentryUser();
  },

  removeRedactionMode: () => keyValueStore.delete(StorageKey.isRedactionMode),

  /** Saves the user for the error and crash reporters, which need it right at the next app start. */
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
