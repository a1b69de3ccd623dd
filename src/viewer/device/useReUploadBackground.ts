import { useEffect } from 'react';
import { onNetworkChange } from '@/platform/networkState';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getCurrentUserId, getFinishedSetZurava } from '@/state/authentication/authenticationSelectors';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { interruptUpload, resumeUploads } from './backgroundUpload';

/** Lets a viewer that has just closed finish its own upload. */
const RESUME_DELAY_MS = 1000;

/** Resumes interrupted uploads while the document list is shown. */
export function useReUploadBackground() {
  const isListShown = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const userId = useAppSelector(getCurrentUserId);
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  useEffect(() => {
    if (!isListShown || !userId || !hasWorkspace) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const resume = () => {
      clearTimeout(timer);
      timer = setTimeout(resumeUploads, RESUME_DELAY_MS);
    };
    const stopWatching = onNetworkChange(({ isConnected }) => isConnected && resume());
    // If another tab is closed during its upload, this one takes over.
    const stopListening = LocalStorageService.onExternalChange(StorageKey.dataUploadBackground, resume);
    return () => {
      clearTimeout(timer);
      stopWatching();
      stopListening();
    };
  }, [isListShown, userId, hasWorkspace]);
  useEffect(() => (userId ? interruptUpload : undefined), [userId]);
}
