import { confirmLeavingDocument } from '@/services/dialogs/confirmLeavingDocument';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { getIsNewcomer } from '@/state/authentication/authenticationSelectors';
import { selectWorkspaceBeforeUpload } from '@/state/authentication/authenticationSlice';
import { createDocumentByTemplateId } from '@/state/document/documentSlice';
import {
  type ShareExtensionFile,
  setShareExtensionFileWaitingLogin,
  setTemplateDeepLink,
} from '@/state/documentUpload/documentUploadSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { closePortals } from '@/ui/dialogs/PortalHost';
import { OpenViewerService } from '@/viewer/openViewerService';
import type { CopiedFile } from './copyIncomingFile';
import { readQuery } from './findDeliveredLink';

/** In place of a document that is open, else above what is there. */
function openDocument(params: object) {
  closePortals();
  const open = NavigationService.checkMatchScreen(RouteName.VIEWER)
    ? NavigationService.replace
    : NavigationService.navigate;
  open(RouteName.DOCUMENT_LOADING, params);
}

/** What comes from outside goes into the workspace that the person has chosen for it, or waits for the next sign-in. */
const runInChosenWorkspace = (callbackSuccess: () => void, callbackSignedOut: () => void) =>
  dispatch(selectWorkspaceBeforeUpload({ callbackSuccess, callbackSignedOut }));

/** What has come brings about a newcomer's first Zurava. Somebody who is just signing in sees it afterwards, too. */
const mustWait = () => getState().app.isOpenSignInModal || getIsNewcomer(getState());

export function openIncomingFile({ uri: urlLocal, name: nameDocument, size: sizeFile }: CopiedFile) {
  if (sizeFile <= 0) return;
  const file: ShareExtensionFile = { fromShareExtension: true, urlLocal, nameDocument, sizeFile };
  const savePending = () => void dispatch(setShareExtensionFileWaitingLogin(file));
  runInChosenWorkspace(() => {
    if (mustWait()) savePending();
    else void confirmLeavingDocument(() => openDocument(file));
  }, savePending);
}

export function openPendingFile(file: ShareExtensionFile) {
  dispatch(setShareExtensionFileWaitingLogin(undefined));
  openDocument(file);
}

/** An incomplete link asks for nothing. */
export function createDocumentByTemplateDeepLink(url: string) {
  const query = readQuery(url);
  const [from, remoteId, source] = ['from', 'remoteId', 'source'].map((name) => query.getAll(name));
  if ([from, remoteId, source].some((values) => values.length !== 1)) return;
  dispatch(
    createDocumentByTemplateId({
      from: from[0],
      remoteId: remoteId[0],
      source: source[0],
      callbackSuccess: (documentId) => openDocument({ documentId, fromTemplateLink: true }),
    }),
  );
}

/** Makes a document of a form, once somebody is signed in who can have one. */
export function handleTemplateLink(url: string) {
  if (isSignedIn() && !getIsNewcomer(getState())) {
    runInChosenWorkspace(
      () => void confirmLeavingDocument(() => createDocumentByTemplateDeepLink(url)),
      () => void dispatch(setTemplateDeepLink(url)),
    );
  } else {
    dispatch(setTemplateDeepLink(url));
    // What a visitor has drawn would be lost without a question.
    if (!isSignedIn() && NavigationService.checkMatchScreen(RouteName.VIEWER)) OpenViewerService.leave();
  }
  return {};
}
