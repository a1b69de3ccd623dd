import { useEffect, useRef } from 'react';
import {
  getCurrentUserId,
  getFetchTokenSuccessState,
  getIsNewcomer,
} from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState, getTemplateDeepLink } from '@/state/document/documentSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { createDefaultZurava } from './onboardingSaga';

/** A newcomer with a form template or a file from the device isn't held up by the onboarding. */
export function useAutoCreateDefaultZurava() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isNewcomer = useAppSelector(getIsNewcomer);
  // The stored record may be older than the person's Zurava.
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const hasTemplate = Boolean(useAppSelector(getTemplateDeepLink));
  const hasPendingFile = useAppSelector(({ documentUpload }) => Boolean(documentUpload.shareExtensionFileWaitingLogin));
  const hasDeviceFile = useAppSelector(getDocumentDetailState).service === 'device' || hasPendingFile;
  const servedUser = useRef<string>(undefined);

  const isDue = isNewcomer && isVerified && (hasTemplate || hasDeviceFile);
  useEffect(() => {
    if (!userId) servedUser.current = undefined;
    // Once for each sign-in: a refused creation isn't repeated behind the person's back.
    if (!isDue || servedUser.current) return;
    servedUser.current = userId;
    dispatch(createDefaultZurava());
  }, [isDue, userId, dispatch]);
}
