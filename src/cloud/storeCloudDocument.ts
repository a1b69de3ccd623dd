import { AlertService } from '@/services/dialogs/alertService';
import { InitWithLinearized } from '@/services/nativeModules';
import { whileLoading } from '@/services/requests/loading';
import { dispatchAndWait, isSignedIn } from '@/services/storeAccess';
import { convertMimeType, isImage, isPdfFile } from '@/services/texts/fileNames';
import { setLoadingApp } from '@/state/app/appSlice';
import { DocService } from '@/state/document/documentEnums';
import { uploadFileToServer } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import type { DocumentData } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';
import { checkPasswordPDF } from '@/upload/checkPasswordPDF';
import { UNREADABLE_FILE, UPLOAD_FAILED_MESSAGE } from '@/upload/uploadConstants';
import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { showAlertFileSizeTooLarge } from './cloudPrompts';
import { fetchCloudDocument } from './fetchCloudDocument';

export const isInCloudDrive = ({ service }: { service?: string | null }) =>
  service === DocService.GOOGLE || service === DocService.DROPBOX;

/** Resolves to undefined if the file can't be opened. The user has already seen a password prompt or an error. */
async function prepare(uri: string, mimeType: DocumentData['mimeType']) {
  if (isImage(mimeType)) return uri;
  const { isUnlockSuccess, password, isPDFCorrupted } = await checkPasswordPDF({ uri, mimeType: mimeType ?? '' });
  if (isUnlockSuccess) return isPdfFile(convertMimeType(mimeType)) ? InitWithLinearized.create(uri, password) : uri;
  if (isPDFCorrupted) {
    AlertService.show({ image: ImageAssets.TOAST_ERROR, ...UNREADABLE_FILE, labelButtonNo: 'Ok' });
  }
  return undefined;
}

/** Uses the copy that is open in the viewer, or downloads the file. */
async function findFile(document: DocumentDetail) {
  if (document.signedUrl?.startsWith('file:')) return document.signedUrl;
  const file = await fetchCloudDocument(document, { notCheckFileSize: true, displayPickerAlert: true });
  return file && prepare(file.filePath, document.mimeType);
}

interface StoringOptions {
  onProgress?: (share: number) => void;
  /** Called if the upload fails. Other problems have already been shown. */
  onFailure?: () => void;
}

/**
 * Uploads a document's file from its cloud drive to our storage, where other users can access it. Resolves to true once
 * it is there.
 */
export async function storeCloudDocument(
  document: DocumentDetail,
  { onProgress, onFailure }: StoringOptions = {},
): Promise<boolean> {
  if (!isInCloudDrive(document)) return true;
  if (isTooLarge(document.size)) {
    showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE);
    return false;
  }
  const uri = await findFile(document);
  if (!uri) return false;
  const orgId = document.belongsTo?.workspaceId ?? undefined;
  return dispatchAndWait((resolve) =>
    uploadFileToServer({
      document,
      uri,
      orgId,
      isMyDocsInZurava: Boolean(orgId),
      onProgress: ({ loaded, total = 0 }) => total > 0 && onProgress?.(loaded / total),
      callbackSuccess: () => resolve(true),
      callbackFailure() {
        // Not shown after a sign-out.
        if (isSignedIn()) onFailure?.();
        resolve(false);
      },
    }),
  );
}

const showUploadFailed = () =>
  AlertService.show({ image: ImageAssets.TOAST_WARNING, title: 'Error', content: UPLOAD_FAILED_MESSAGE });

/** Uploads a document before it is shared. The whole app is blocked meanwhile. */
export const storeForSharing = (document: DocumentDetail) =>
  whileLoading(setLoadingApp, () => storeCloudDocument(document, { onFailure: showUploadFailed }));

/** Downloads the file of a document that is copied or moved to where its drive can't be accessed. */
export async function fetchFileForTransfer(document: DocumentData) {
  const file = await fetchCloudDocument(document, {
    notCheckFileSize: true,
    waitingScreen: NavigationService.currentScreen(),
    displayPickerAlert: true,
  });
  return file && { uri: file.filePath, name: document.name, type: document.mimeType || file.mimeType };
}
