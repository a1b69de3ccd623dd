import { useEffect } from 'react';
import { discardFile } from '@/platform/files/discardFile';
import { confirmLeavingDocument } from '@/services/dialogs/confirmLeavingDocument';
import {
  getAppLoadingState,
  getCurrentScreenState,
  getIsOpenSignInModal,
  getIsSessionExpired,
} from '@/state/app/appSelectors';
import { getCurrentUserId, getIsNewcomer } from '@/state/authentication/authenticationSelectors';
import { getShareExtensionFileWaitingLogin, getTemplateDeepLink } from '@/state/document/documentSelectors';
import type { ShareExtensionFile } from '@/state/documentUpload/documentUploadSlice';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { removeUnopenedFile } from '@/viewer/outbox/unopenedFiles';
import { openDocument, showNextFile } from './incomingDocuments';

/** Waits until the sign-in page has closed and Home has shown its first hints, which would cover the file. */
const OPEN_DELAY_MS = 1000;

function promptToOpen(file: ShareExtensionFile) {
  const open = () => {
    if (removeUnopenedFile(file)) openDocument(file);
    showNextFile();
  };
  const discard = () => {
    removeUnopenedFile(file);
    void discardFile(file.urlLocal);
    showNextFile();
  };
  void confirmLeavingDocument(open, discard);
}

const SCREENS_WITHOUT_FILES: string[] = ['', RouteName.DOCUMENT_LOADING, RouteName.UPDATE_APP];

/** True while the user signs in, their first Zurava is being created, or another file opens. */
function useIsBusy() {
  const screen = useAppSelector(getCurrentScreenState);
  const reasons = [
    useAppSelector(getIsNewcomer),
    useAppSelector(getIsOpenSignInModal),
    useAppSelector(getIsSessionExpired),
    useAppSelector(getAppLoadingState),
  ];
  return SCREENS_WITHOUT_FILES.includes(screen) || reasons.includes(true);
}

/** Opens files from other apps one at a time, whenever the app isn't busy. */
export function useOpenIncomingFiles() {
  const file = useAppSelector(getShareExtensionFileWaitingLogin);
  const templateLink = useAppSelector(getTemplateDeepLink);
  const userId = useAppSelector(getCurrentUserId);
  const isBusy = useIsBusy();

  // biome-ignore lint/correctness/useExhaustiveDependencies: each user has files of their own
  useEffect(() => {
    if (!file && !templateLink) showNextFile();
  }, [file, templateLink, userId]);

  useEffect(() => {
    if (!file || isBusy) return;
    const timer = setTimeout(promptToOpen, OPEN_DELAY_MS, file);
    return () => clearTimeout(timer);
  }, [file, isBusy]);
}
