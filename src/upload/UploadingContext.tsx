import { createContext, type ReactNode, useEffect, useImperativeHandle, useMemo, useSyncExternalStore } from 'react';
import { warnBeforeUnload } from '@/platform/beforeUnload';
import { discardFile } from '@/platform/discardFile';
import { fileStore } from '@/platform/fileStore';
import { ModalDecryptService } from '@/services/dialogs/modalDecryptService';
import { getAccessToken, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { setUploadingDocument } from '@/state/documentUpload/documentUploadSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { UploadComponentRef } from './uploadComponentRef';
import { uploadFile } from './uploadPipeline';
import { type UploadEntry, UploadQueue } from './uploadQueue';

interface Uploading {
  entries: readonly UploadEntry[];
  /** Position of the current entry; the number of entries once all are finished. */
  documentIndexUploading: number;
  removeFileFromStack: (id: string) => void;
  clearAllStack: () => void;
}

const nothing = () => {};

export const UploadingContext = createContext<Uploading>({
  entries: [],
  documentIndexUploading: 0,
  removeFileFromStack: nothing,
  clearAllStack: nothing,
});

/** What was chosen or drawn for an upload lies in the app's cache; a file of the person's own is never touched. */
const localCopies = ({ file, thumbnail }: UploadEntry) =>
  [...new Set([file.uri, file.fileCopyUri ?? '', thumbnail ?? ''])].filter((uri) =>
    uri.startsWith(fileStore.cacheDirectory),
  );

/** Not part of a component: Android may close the app's window and keep the app running. */
const queue = new UploadQueue(uploadFile, (entry) => localCopies(entry).forEach(discardFile));

/** For the life of the app: what one person chose is nothing for the next one. */
export function useEndUploadsWithSession() {
  const owner = useAppSelector((state) => getAccessToken(state) && getCurrentUserId(state));
  useEffect(() => {
    queue.switchUser(owner);
    // A question about one's file is none for the next person.
    return owner ? ModalDecryptService.close : undefined;
  }, [owner]);
}

/** The upload queue for the screens. */
export function UploadingContextProvider({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  const entries = useSyncExternalStore(queue.subscribe, queue.getEntries);
  useImperativeHandle(
    UploadComponentRef,
    () => ({ addFilesToStack: queue.add, getLocalCopies: () => queue.getWaitingFiles().flatMap(localCopies) }),
    [],
  );

  const firstUnfinished = entries.findIndex(({ state }) => state === 'waiting' || state === 'uploading');
  const isRunning = firstUnfinished >= 0;
  // While it is set, new documents of the list on screen are held back and arrive in small batches.
  useEffect(() => {
    dispatch(setUploadingDocument(isRunning));
  }, [dispatch, isRunning]);
  useEffect(() => (isRunning ? warnBeforeUnload() : undefined), [isRunning]);

  const uploading = useMemo(
    () => ({
      entries,
      documentIndexUploading: isRunning ? firstUnfinished : entries.length,
      removeFileFromStack: queue.remove,
      clearAllStack: queue.clearFinished,
    }),
    [entries, isRunning, firstUnfinished],
  );
  return <UploadingContext.Provider value={uploading}>{children}</UploadingContext.Provider>;
}
