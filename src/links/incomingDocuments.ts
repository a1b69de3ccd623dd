import { confirmLeavingDocument } from '@/services/dialogs/confirmLeavingDocument';
import { currentUserId } from '@/services/requests/currentUser';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { getIsNewcomer } from '@/state/authentication/authenticationSelectors';
import { selectWorkspaceBeforeUpload } from '@/state/authentication/authenticationSlice';
import { createDocumentByTemplateId } from '@/state/document/documentSlice';
import { setShareExtensionFileWaitingLogin, setTemplateDeepLink } from '@/state/documentUpload/documentUploadSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { closePortals } from '@/ui/dialogs/PortalHost';
import { addUnopenedFile, readUnopenedFiles } from '@/viewer/device/unopenedFiles';
import { OpenViewerService } from '@/viewer/openViewerService';
import type { CopiedFile } from './copyIncomingFile';
import { readQuery } from './findDeliveredLink';

/** In place of a document that is open, else above what is there. */
export function openDocument(params: object) {
  closePortals();
  const open = NavigationService.checkMatchScreen(RouteName.VIEWER)
    ? NavigationService.replace
    : NavigationService.navigate;
  open(RouteName.DOCUMENT_LOADING, params);
}

/** Puts the oldest file that the user has yet to open into the store. */
export function showNextFile() {
  const userId = currentUserId();
  const next = readUnopenedFiles().find(({ ownerId }) => !ownerId || ownerId === userId);
  dispatch(setShareExtensionFileWaitingLogin(next?.file));
}

/** Opens the file in the workspace that the user has chosen for such files. Until then the device keeps it. */
export function openIncomingFile({ uri: urlLocal, name: nameDocument, size: sizeFile }: CopiedFile) {
  if (sizeFile <= 0) return;
  const file = { fromShareExtension: true, urlLocal, nameDocument, sizeFile } as const;
  addUnopenedFile({ file, ownerId: currentUserId() });
  dispatch(selectWorkspaceBeforeUpload({ callbackSuccess: showNextFile }));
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
    dispatch(
      selectWorkspaceBeforeUpload({
        callbackSuccess: () => void confirmLeavingDocument(() => createDocumentByTemplateDeepLink(url)),
        callbackSignedOut: () => void dispatch(setTemplateDeepLink(url)),
      }),
    );
  } else {
    dispatch(setTemplateDeepLink(url));
    // What a visitor has drawn would be lost without a question.
    if (!isSignedIn() && NavigationService.checkMatchScreen(RouteName.VIEWER)) OpenViewerService.leave();
  }
  return {};
}
