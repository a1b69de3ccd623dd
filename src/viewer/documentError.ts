import { AlertService } from '@/services/dialogs/alertService';
import { ModalDecryptService } from '@/services/dialogs/modalDecryptService';
import { DecryptPDF } from '@/services/nativeModules';
import { delay } from '@/services/requestHelpers';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { openedDocument } from './openedDocument';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

function leaveWithError() {
  AlertService.show({ title: 'Error', content: 'Cannot open this file, please check your network and try later!' });
  NavigationService.goBack();
}

/**
 * Resolves to the password, to an empty string if none is needed, or to undefined if the user cancels or the dialog is
 * closed.
 */
async function promptForPassword(signedUrl: string, closed: Promise<undefined>): Promise<string | undefined> {
  const { requiredPassword, url } = await DecryptPDF.isPDFRequiredPassword(signedUrl, 'pdf');
  try {
    return requiredPassword
      ? (await Promise.race([ModalDecryptService.show({ pathString: url }), closed])) || undefined
      : '';
  } finally {
    void DecryptPDF.discardCopy(url);
  }
}

/**
 * Returns the handler for files that the viewer can't open. Prompts for a password if the file is protected, otherwise
 * shows an error.
 */
export function createErrorHandler({ hasAccessChanged, viewer }: ViewerSession) {
  let passwordPrompt: 'none' | 'open' | 'answered' = 'none';
  let isPasswordApplied = false;
  const closed = new Promise<undefined>((resolve) => {
    hasAccessChanged.watch(() => {
      if (passwordPrompt === 'open') ModalDecryptService.close();
      resolve(undefined);
    });
  });

  async function retryWithPassword(signedUrl: string) {
    passwordPrompt = 'open';
    try {
      const password = await promptForPassword(signedUrl, closed);
      if (hasAccessChanged.get()) return;
      passwordPrompt = 'answered';
      if (password === undefined) {
        NavigationService.goBack();
        return;
      }
      await delay(viewerPlatform.passwordDelayMs);
      viewer.password.set(password);
    } catch {
      // The file is neither readable nor protected, so it is damaged.
      leaveWithError();
    }
  }

  return async (message: string) => {
    if (hasAccessChanged.get() || viewer.hasLoaded) return;
    // The user is on another screen by now, so don't show an error or navigate.
    if (!NavigationService.checkMatchScreen(RouteName.VIEWER)) return;
    const { mimeType, signedUrl } = openedDocument();
    if (message === viewerPlatform.cancelledMessage) {
      NavigationService.goBack();
    } else if (message === viewerPlatform.unreadableFileMessage || convertMimeTypeToLowerCase(mimeType) !== 'pdf') {
      leaveWithError();
    } else if (viewer.password.get()) {
      // The viewer may report a wrong password more than once. Go back only the first time.
      if (viewerPlatform.repeatsPasswordFailure && isPasswordApplied) return;
      isPasswordApplied = true;
      NavigationService.goBack();
    } else if (passwordPrompt === 'answered' || !signedUrl) {
      leaveWithError();
    } else if (passwordPrompt === 'none') {
      await retryWithPassword(signedUrl);
    }
  };
}

export const documentError: CreateViewerFeature = (session) => {
  const handleError = createErrorHandler(session);
  return { eventHandlers: { onDocumentError: (message) => void handleError(message) } };
};
