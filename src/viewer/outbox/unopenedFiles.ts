import { keyValueStore } from '@/platform/storage/keyValueStore';
import type { ShareExtensionFile } from '@/state/documentUpload/documentUploadSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';

/**
 * A file from another app, or a link to a form, that could not be opened yet. Both survive app restarts and sign-outs.
 */
export interface Unopened {
  file?: ShareExtensionFile;
  templateLink?: string;
  /** The user who was signed in when it arrived. If empty, it belongs to the next user. */
  ownerId: string;
}

/** Of all users of this device, oldest first. */
export const readUnopened = (): Unopened[] =>
  JSON.parse(LocalStorageService.getString(StorageKey.unopenedFiles) || '[]');

const write = (documents: Unopened[]) => keyValueStore.set(StorageKey.unopenedFiles, JSON.stringify(documents));

/** Throws if the device is full. */
export const addUnopened = (document: Unopened) => write([...readUnopened(), document]);

/** Returns false if another tab was faster. */
export function removeUnopened({ file, templateLink }: Pick<Unopened, 'file' | 'templateLink'>) {
  const documents = readUnopened();
  const others = documents.filter(
    (other) => other.file?.urlLocal !== file?.urlLocal || other.templateLink !== templateLink,
  );
  write(others);
  return others.length < documents.length;
}
