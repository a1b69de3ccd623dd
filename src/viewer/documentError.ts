import { DOCUMENT_TOO_LARGE } from '@/platform/webViews/PageFrame.types';
import { AlertService } from '@/services/dialogs/alertService';
import { ModalDecryptService } from '@/services/dialogs/modalDecryptService';
import { DecryptPDF } from '@/services/nativeModules';
import { delay } from '@/services/requestHelpers';
import { isOfficeFile } from '@/services/texts/fileNames';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { OpenViewer } from './session/OpenViewer';
import type { ViewerSession } from './session/ViewerSession';
import type { CreateViewerFeature } from './session/viewerFeature';

const OFFICE_FILE_TEXT = 'Word, Excel and PowerPoint files cannot be opened here. Please save the file as a PDF first.';

function leaveWithError(
  { screen }: OpenViewer,
  content = 'Cannot open this file, please check your network and try later!',
) {
  AlertService.show({ title: 'Error', content });
  NavigationService.goBack(screen);
}

/**
 * Returns the handler for files that the viewer can't open. Prompts for a password if the file is protected, otherwise
 * shows an error.
 */
export function createErrorHandler({ hasAccessChanged, hasEnded, viewer }: ViewerSession) {
  let passwordPrompt: 'none' | 'open' | 'answered' = 'none';
  let isPasswordApplied = false;
  /** Aborted once the user has left the document, or has to reload it. */
  const closing = new AbortController();
  const { signal } = closing;
  hasAccessChanged.watch(() => closing.abort());
  void hasEnded.then(() => closing.abort());

  /** Resolves to the password, to an empty string if none is needed, or to undefined if the user cancels. */
  async function promptForPassword(signedUrl: string) {
    const { requiredPassword, url } = await DecryptPDF.isPDFRequiredPassword(signedUrl, 'pdf');
    try {
      // Large files take long to download, so the user may have left meanwhile.
      if (!requiredPassword || signal.aborted) return '';
      return (await ModalDecryptService.show({ pathString: url, screen: RouteName.VIEWER, signal })) || undefined;
    } finally {
      void DecryptPDF.discardCopy(url);
    }
  }

  async function retryWithPassword(signedUrl: string) {
    passwordPrompt = 'open';
    try {
      const password = await promptForPassword(signedUrl);
      if (signal.aborted) return;
      passwordPrompt = 'answered';
      if (password === undefined) {
        NavigationService.goBack(viewer.screen);
        return;
      }
      await delay(viewerPlatform.passwordDelayMs);
      viewer.password.set(password);
    } catch {
      // The file is neither readable nor protected, so it is damaged.
      if (!signal.aborted) leaveWithError(viewer);
    }
  }

  return async (message: string) => {
    if (signal.aborted) return;
    if (message === DOCUMENT_TOO_LARGE) {
      leaveWithError(viewer, 'This file is too large to open on this device.');
      return;
    }
    if (viewer.hasLoaded || !NavigationService.isOpen(viewer.screen)) return;
    const { mimeType, signedUrl } = viewer.document;
    if (message === viewerPlatform.cancelledMessage) {
      NavigationService.goBack(viewer.screen);
    } else if (message === viewerPlatform.unreadableFileMessage || convertMimeTypeToLowerCase(mimeType) !== 'pdf') {
      leaveWithError(viewer, isOfficeFile(mimeType) ? OFFICE_FILE_TEXT : undefined);
    } else if (viewer.password.get()) {
      // The viewer may report a wrong password more than once. Go back only the first time.
      if (viewerPlatform.repeatsPasswordFailure && isPasswordApplied) return;
      isPasswordApplied = true;
      NavigationService.goBack(viewer.screen);
    } else if (passwordPrompt === 'answered' || !signedUrl) {
      leaveWithError(viewer);
    } else if (passwordPrompt === 'none') {
      await retryWithPassword(signedUrl);
    }
  };
}

export const documentError: CreateViewerFeature = (session) => {
  const handleError = createErrorHandler(session);
  return { eventHandlers: { onDocumentError: (message) => void handleError(message) } };
};
