import { keyValueStore } from '@/platform/storage/keyValueStore';
import type { ShareExtensionFile } from '@/state/documentUpload/documentUploadSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';

/** A file from another app that could not be opened yet. Its copy survives app restarts and sign-outs. */
interface UnopenedFile {
  file: ShareExtensionFile;
  /** The user who was signed in when the file arrived. If empty, it belongs to the next user. */
  ownerId: string;
}

/** Of all users of this device, oldest first. */
export const readUnopenedFiles = (): UnopenedFile[] =>
  JSON.parse(LocalStorageService.getString(StorageKey.unopenedFiles) || '[]');

const write = (files: UnopenedFile[]) => keyValueStore.set(StorageKey.unopenedFiles, JSON.stringify(files));

/** Throws if the device is full. */
export const addUnopenedFile = (file: UnopenedFile) => write([...readUnopenedFiles(), file]);

/** Returns false if another tab was faster. */
export function removeUnopenedFile({ urlLocal }: ShareExtensionFile) {
  const files = readUnopenedFiles();
  const others = files.filter(({ file }) => file.urlLocal !== urlLocal);
  write(others);
  return others.length < files.length;
}
