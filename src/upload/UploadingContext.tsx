import { createContext, type ReactNode, useEffect, useImperativeHandle, useMemo, useSyncExternalStore } from 'react';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { warnBeforeUnload } from '@/platform/screen/beforeUnload';
import { getAccessToken, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { setUploadingDocument } from '@/state/documentUpload/documentUploadSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { UploadComponentRef } from './uploadComponentRef';
import { uploadFile } from './uploadPipeline';
import { type UploadEntry, UploadQueue } from './uploadQueue';

interface Uploading {
  entries: readonly UploadEntry[];
  /** Index of the current entry, or the number of entries if all are finished. */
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

/** Copies in the app's cache, which can be deleted after the upload. Never the user's original file. */
const localCopies = ({ file, thumbnail }: UploadEntry) =>
  [...new Set([file.uri, file.fileCopyUri ?? '', thumbnail ?? ''])].filter((uri) =>
    uri.startsWith(fileStore.cacheDirectory),
  );

/** Outside of any component: Android can destroy the activity while the app keeps running. */
const queue = new UploadQueue(uploadFile, (entry) => localCopies(entry).forEach(discardFile));

/** Switches the queue when the user changes, so that the next user doesn't see the files. */
export function useEndUploadsWithSession() {
  const owner = useAppSelector((state) => getAccessToken(state) && getCurrentUserId(state));
  useEffect(() => queue.switchUser(owner), [owner]);
}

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
  // While this is set, new documents are buffered and added to the visible list in small batches.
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
