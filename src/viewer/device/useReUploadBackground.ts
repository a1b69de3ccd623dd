import { useEffect } from 'react';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getCurrentUserId, getFinishedSetZurava } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { resumeUpload } from './backgroundUpload';

/** Lets a viewer that has just closed finish. */
const PAUSE = 1000;

/** A file of the device whose upload was interrupted goes on when the documents are on screen. */
export function useReUploadBackground() {
  const isListShown = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const userId = useAppSelector(getCurrentUserId);
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  useEffect(() => {
    if (!isListShown || !userId || !hasWorkspace) return;
    const timer = setTimeout(resumeUpload, PAUSE);
    return () => clearTimeout(timer);
  }, [isListShown, userId, hasWorkspace]);
}
