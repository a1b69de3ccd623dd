import { acquireLock } from '@/platform/basics/lock';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import type { ShareExtensionFile } from '@/state/documentUpload/documentUploadSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';

/**
 * A link to a form that could not be opened yet, or a file from another app that isn't stored for its upload yet. Both
 * survive app restarts and sign-outs.
 */
export interface Unopened {
  file?: ShareExtensionFile;
  templateLink?: string;
  /** The user who was signed in when it arrived. If empty, it belongs to the next user. */
  ownerId: string;
  /**
   * "running" while the file is open, in this or another tab. "interrupted" if the app ended meanwhile: perhaps the file
   * was the cause, so it is opened only once more.
   */
  opening?: 'running' | 'interrupted';
}

/** The path of the file, or the link. */
const idOf = ({ file, templateLink }: Unopened) => file?.urlLocal ?? templateLink;

/** Of all users of this device, oldest first. */
export const readUnopened = (): Unopened[] =>
  JSON.parse(LocalStorageService.getString(StorageKey.unopenedFiles) || '[]');

const write = (documents: Unopened[]) => keyValueStore.set(StorageKey.unopenedFiles, JSON.stringify(documents));

/** Throws if the device is full. */
export const addUnopened = (document: Unopened) => write([...readUnopened(), document]);

export const removeUnopened = (id?: string) => write(readUnopened().filter((document) => idOf(document) !== id));

const findUnopened = (id: string) => readUnopened().find((document) => idOf(document) === id);

const setOpening = (id: string, opening: Unopened['opening']) =>
  write(readUnopened().map((document) => (idOf(document) === id ? { ...document, opening } : document)));

/** Held by the tab that has opened the file, until the tab closes. */
const fileLock = (id: string) => `tavix-unopened-file-${id}`;

/** Call this before the document opens. Returns false if another tab was faster. */
export function startOpening(id: string) {
  const document = findUnopened(id);
  if (!document || document.opening === 'running') return false;
  if (document.file && !document.opening) {
    void acquireLock(fileLock(id));
    setOpening(id, 'running');
  } else {
    removeUnopened(id);
  }
  return true;
}

/** Finds files that were open when the app ended. If one is open in another tab, this waits until that tab closes. */
export function findInterrupted(onFound: () => void) {
  for (const { file, opening } of readUnopened()) {
    if (!file || opening !== 'running') continue;
    void acquireLock(fileLock(file.urlLocal)).then((release) => {
      // Otherwise, it has been stored, or a third tab was faster.
      if (findUnopened(file.urlLocal)?.opening === 'running') {
        setOpening(file.urlLocal, 'interrupted');
        onFound();
      }
      release();
    });
  }
}
