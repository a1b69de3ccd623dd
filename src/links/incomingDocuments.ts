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
import { OpenViewerService } from '@/viewer/openViewerService';
import { addUnopenedFile, readUnopenedFiles } from '@/viewer/outbox/unopenedFiles';
import type { CopiedFile } from './copyIncomingFile';
import { readQuery } from './findDeliveredLink';

/** Replaces the open document, if there is one. Otherwise opens on top of the current screen. */
export function openDocument(params: object) {
  closePortals();
  const open = NavigationService.checkMatchScreen(RouteName.VIEWER)
    ? NavigationService.replace
    : NavigationService.navigate;
  open(RouteName.DOCUMENT_LOADING, params);
}

/** Puts the user's oldest unopened file into the store, where `useOpenIncomingFiles` finds it. */
export function showNextFile() {
  const userId = currentUserId();
  const next = readUnopenedFiles().find(({ ownerId }) => !ownerId || ownerId === userId);
  dispatch(setShareExtensionFileWaitingLogin(next?.file));
}

/** Selects the workspace for the file, then offers to open it. Until it is opened, it is kept on the device. */
export function openIncomingFile({ uri: urlLocal, name: nameDocument, size: sizeFile }: CopiedFile) {
  if (sizeFile <= 0) return;
  const file = { fromShareExtension: true, urlLocal, nameDocument, sizeFile } as const;
  addUnopenedFile({ file, ownerId: currentUserId() });
  dispatch(selectWorkspaceBeforeUpload({ callbackSuccess: showNextFile, callbackCancelled: showNextFile }));
}

/** Ignores links with missing or repeated parameters. */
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

/** Creates a document from a template. Until the user has signed in and has a Zurava, the link is kept. */
export function handleTemplateLink(url: string) {
  if (isSignedIn() && !getIsNewcomer(getState())) {
    dispatch(
      selectWorkspaceBeforeUpload({
        callbackSuccess: () => void confirmLeavingDocument(() => createDocumentByTemplateDeepLink(url)),
        callbackCancelled: () => void dispatch(setTemplateDeepLink(url)),
      }),
    );
  } else {
    dispatch(setTemplateDeepLink(url));
    // Ask before closing the document, because the annotations of signed-out users would be lost.
    if (!isSignedIn() && NavigationService.checkMatchScreen(RouteName.VIEWER)) OpenViewerService.leave();
  }
  return {};
}
