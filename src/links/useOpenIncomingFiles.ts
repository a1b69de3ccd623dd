import { useEffect, useRef } from 'react';
import { discardFile } from '@/platform/files/discardFile';
import {
  getAppLoadingState,
  getCurrentScreenState,
  getIsOpenSignInModal,
  getIsSessionExpired,
} from '@/state/app/appSelectors';
import {
  getCurrentUserId,
  getFetchTokenSuccessState,
  getIsNewcomer,
  getIsWorkspaceReady,
} from '@/state/authentication/authenticationSelectors';
import { getShareExtensionFileWaitingLogin, getTemplateDeepLink } from '@/state/document/documentSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { askToOpen } from '@/ui/openFromOutside';
import { findInterrupted, removeUnopened, startOpening, type Unopened } from '@/viewer/outbox/unopenedFiles';
import { createDocumentByTemplateDeepLink, showNextFile } from './incomingDocuments';

/** Waits until the sign-in page has closed and Home has shown its first hints, which would cover the file. */
const OPEN_DELAY_MS = 1000;

async function promptToOpen({ file, templateLink }: Pick<Unopened, 'file' | 'templateLink'>) {
  const id = file?.urlLocal ?? templateLink ?? '';
  const discard = () => {
    removeUnopened(id);
    if (file) void discardFile(file.urlLocal);
    showNextFile();
  };
  const open = await askToOpen(RouteName.DOCUMENT_LOADING, discard);
  if (!open) return;
  if (startOpening(id)) {
    if (file) open(file);
    else if (templateLink) createDocumentByTemplateDeepLink(templateLink, open);
  }
  showNextFile();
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

/** Opens files from other apps, and forms, one at a time, whenever the app isn't busy. */
export function useOpenIncomingFiles() {
  const file = useAppSelector(getShareExtensionFileWaitingLogin);
  const templateLink = useAppSelector(getTemplateDeepLink);
  const userId = useAppSelector(getCurrentUserId);
  const isBusy = useIsBusy();
  const hasWorkspace = useAppSelector(getIsWorkspaceReady);
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const canCreateForm = !!userId && hasWorkspace && isVerified;
  const isAsking = useRef(false);
  const isDue = !isBusy && (file || (templateLink && canCreateForm));

  useEffect(() => findInterrupted(showNextFile), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each user has files of their own, some of which need a workspace
  useEffect(() => {
    if (!file && !templateLink) showNextFile();
  }, [file, templateLink, userId, hasWorkspace]);

  useEffect(() => {
    if (!isDue) return;
    const timer = setTimeout(() => {
      if (isAsking.current) return;
      isAsking.current = true;
      void promptToOpen({ file, templateLink }).finally(() => {
        isAsking.current = false;
      });
    }, OPEN_DELAY_MS);
    return () => clearTimeout(timer);
  }, [file, templateLink, isDue]);
}
