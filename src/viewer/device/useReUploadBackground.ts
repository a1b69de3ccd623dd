import { useEffect } from 'react';
import { onNetworkChange } from '@/platform/networkState';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getCurrentUserId, getFinishedSetZurava } from '@/state/authentication/authenticationSelectors';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { interruptUpload, resumeUploads } from './backgroundUpload';

/** Lets a viewer that has just closed finish. */
const RESUME_DELAY_MS = 1000;

/** A file of the device whose upload was interrupted goes on when the documents are on screen. */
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
    // A tab that is closed in the middle of its upload leaves it to this one.
    const stopListening = LocalStorageService.onExternalChange(StorageKey.dataUploadBackground, resume);
    return () => {
      clearTimeout(timer);
      stopWatching();
      stopListening();
    };
  }, [isListShown, userId, hasWorkspace]);
  useEffect(() => (userId ? interruptUpload : undefined), [userId]);
}
