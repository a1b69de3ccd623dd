import { useEffect, useRef } from 'react';
import { readInvitation } from '@/session/pendingInvitation';
import { getAppLoadingState } from '@/state/app/appSelectors';
import {
  getCurrentUserId,
  getFetchTokenSuccessState,
  getIsNewcomer,
} from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState, getTemplateDeepLink } from '@/state/document/documentSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { createDefaultZurava } from './onboardingSaga';

/** Skips onboarding for new users who want to open a template or a file from the device. */
export function useAutoCreateDefaultZurava() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isNewcomer = useAppSelector(getIsNewcomer);
  // The stored user data may be older than the user's Zurava.
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const hasTemplate = Boolean(useAppSelector(getTemplateDeepLink));
  const hasPendingFile = useAppSelector(({ documentUpload }) => Boolean(documentUpload.shareExtensionFileWaitingLogin));
  const hasDeviceFile = useAppSelector(getDocumentDetailState).service === 'device' || hasPendingFile;
  const servedUser = useRef<string>(undefined);

  // Until the loading overlay closes, an invitation may be adding the user to a Zurava.
  const isJoining = useAppSelector(getAppLoadingState) && Boolean(readInvitation().invitationToken);
  const isDue = isNewcomer && isVerified && !isJoining && (hasTemplate || hasDeviceFile);
  useEffect(() => {
    if (!userId) servedUser.current = undefined;
    // Only once per sign-in, so that a rejected request isn't repeated without the user's knowledge.
    if (!isDue || servedUser.current) return;
    servedUser.current = userId;
    dispatch(createDefaultZurava());
  }, [isDue, userId, dispatch]);
}
