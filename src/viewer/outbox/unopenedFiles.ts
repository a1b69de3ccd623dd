import { acquireLock } from '@/platform/basics/lock';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import type { ShareExtensionFile } from '@/state/documentUpload/documentUploadSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { BufferedEdits } from './bufferedEdits';

/**
 * A link to a form that could not be opened yet, or a file from another app that isn't stored for its upload yet. Both
 * survive app restarts and sign-outs.
 */
export interface Unopened {
  file?: ShareExtensionFile;
  templateLink?: string;
  /** The user who was signed in when it arrived. If empty, it belongs to the next user. */
  ownerId: string;
  /** What the user has changed in the file so far. */
  edits?: BufferedEdits;
  /** True while the file is open, in this or another tab. */
  isOpen?: boolean;
  /** How often the file was opened since it has last loaded. */
  attempts?: number;
  /** True if the user has closed the file before it could be uploaded. It opens again once that is possible. */
  isPostponed?: boolean;
}

/** If the app ends while a file is loading, perhaps the file is the cause, so it is opened only once more. */
const MAX_ATTEMPTS = 2;

/** The path of the file, or the link. */
const idOf = ({ file, templateLink }: Unopened) => file?.urlLocal ?? templateLink;

/** Of all users of this device, oldest first. */
export const readUnopened = (): Unopened[] =>
  JSON.parse(LocalStorageService.getString(StorageKey.unopenedFiles) || '[]');

/** Throws if the device is full. */
export const addUnopened = (document: Unopened) =>
  keyValueStore.set(StorageKey.unopenedFiles, JSON.stringify([...readUnopened(), document]));

/** If the device is full, the edits of an open file still exist in its viewer. */
const write = (documents: Unopened[]) => LocalStorageService.save(StorageKey.unopenedFiles, JSON.stringify(documents));

export const removeUnopened = (id?: string) => write(readUnopened().filter((document) => idOf(document) !== id));

export const findUnopened = (id: string) => readUnopened().find((document) => idOf(document) === id);

const change = (id: string, fields: Partial<Unopened>) =>
  write(readUnopened().map((document) => (idOf(document) === id ? { ...document, ...fields } : document)));

/** Does nothing if the file is stored for its upload. */
export const keepEdits = (id: string, edits: BufferedEdits) => change(id, { edits });

/** Call this when the file is displayed with its edits. */
export const confirmLoaded = (id: string) => change(id, { attempts: 0 });

/** Call this when a signed-in user closes a file. Returns false if it is already stored for its upload. */
export function postpone(id: string, userId: string) {
  const document = findUnopened(id);
  if (document) change(id, { isOpen: false, isPostponed: true, ownerId: document.ownerId || userId });
  return !!document;
}

/** Held by the tab that has opened the file, until the tab closes. */
const fileLock = (id: string) => `tavix-unopened-file-${id}`;

/** Call this before the document opens. Returns false if another tab was faster. */
export function startOpening(id: string) {
  const document = findUnopened(id);
  if (!document || document.isOpen) return false;
  if (document.file) {
    void acquireLock(fileLock(id));
    change(id, { isOpen: true, isPostponed: false, attempts: (document.attempts ?? 0) + 1 });
  } else {
    removeUnopened(id);
  }
  return true;
}

/** Finds files that were open when the app ended. If one is open in another tab, this waits until that tab closes. */
export function findInterrupted(onFound: () => void) {
  for (const { file, isOpen } of readUnopened()) {
    if (!file || !isOpen) continue;
    const id = file.urlLocal;
    void acquireLock(fileLock(id)).then((release) => {
      const document = findUnopened(id);
      // Otherwise, it has been stored, or a third tab was faster.
      if (document?.isOpen) {
        if ((document.attempts ?? 0) < MAX_ATTEMPTS) change(id, { isOpen: false });
        else removeUnopened(id);
        onFound();
      }
      release();
    });
  }
}
