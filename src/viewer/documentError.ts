import { AlertService } from '@/services/dialogs/alertService';
import { ModalDecryptService } from '@/services/dialogs/modalDecryptService';
import { DecryptPDF } from '@/services/nativeModules';
import { delay } from '@/services/requestHelpers';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { openedDocument, type ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

function leaveWithError() {
  AlertService.show({ title: 'Error', content: 'Cannot open this file, please check your network and try later!' });
  NavigationService.goBack();
}

/** A password that opens the document; the empty text when it needs none, nothing when the user gives up. */
async function promptForPassword(signedUrl: string): Promise<string | undefined> {
  const { requiredPassword, url } = await DecryptPDF.isPDFRequiredPassword(signedUrl, 'pdf');
  try {
    return requiredPassword ? (await ModalDecryptService.show({ pathString: url })) || undefined : '';
  } finally {
    void DecryptPDF.discardCopy(url);
  }
}

/** The viewer could not open the file: it may need a password, and else there is nothing to show. */
export async function onDocumentError(session: ViewerSession, message: string) {
  if (session.hasAccessChanged || session.pageCount > 0) return;
  // Whoever is somewhere else by now doesn't want to be told, and still less to be taken back from there.
  if (!NavigationService.checkMatchScreen(RouteName.VIEWER)) return;
  const { mimeType, signedUrl } = openedDocument();
  if (message === viewerPlatform.cancelledMessage) {
    NavigationService.goBack();
  } else if (message === viewerPlatform.unreadableFileMessage || convertMimeTypeToLowerCase(mimeType) !== 'pdf') {
    leaveWithError();
  } else if (session.password.get()) {
    // The new page that a changed password brings may tell of the old failure once more.
    if (viewerPlatform.repeatsPasswordFailure && session.isPasswordApplied) return;
    session.isPasswordApplied = true;
    NavigationService.goBack();
  } else if (session.passwordPrompt === 'answered' || !signedUrl) {
    leaveWithError();
  } else if (session.passwordPrompt === 'none') {
    await retryWithPassword(session, signedUrl);
  }
}

async function retryWithPassword(session: ViewerSession, signedUrl: string) {
  session.passwordPrompt = 'open';
  try {
    const password = await promptForPassword(signedUrl);
    session.passwordPrompt = 'answered';
    if (password === undefined) {
      NavigationService.goBack();
      return;
    }
    await delay(viewerPlatform.passwordDelayMs);
    session.password.set(password);
  } catch {
    // Neither readable nor protected: a damaged file.
    leaveWithError();
  }
}

export const documentError: CreateViewerFeature = (session) => ({
  eventHandlers: { onDocumentError: (message) => void onDocumentError(session, message) },
});
