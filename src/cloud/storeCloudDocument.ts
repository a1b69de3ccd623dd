import { AlertService } from '@/services/dialogs/alertService';
import { convertMimeType, formatToMb, isImage, isPdfFile } from '@/services/fileNames';
import { InitWithLinearized } from '@/services/nativeModules';
import { whileLoading } from '@/services/requests/loading';
import { dispatchAndWait, getState, isSignedIn } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import { DocService } from '@/state/document/documentEnums';
import { uploadFileToServer } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import type { DocumentData } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';
import { checkPasswordPDF } from '@/upload/checkPasswordPDF';
import { MAXIMUM_FILE_SIZE, UNREADABLE_FILE, UPLOAD_FAILED_MESSAGE } from '@/upload/uploadConstants';
import { showAlertFileSizeTooLarge } from './cloudPrompts';
import { fetchCloudDocument } from './fetchCloudDocument';

export const isInCloudDrive = ({ service }: { service?: string | null }) =>
  service === DocService.GOOGLE || service === DocService.DROPBOX;

/** Nothing for a file that nobody could open afterwards; the person has been asked or told. */
async function prepare(uri: string, mimeType: DocumentData['mimeType']) {
  if (isImage(mimeType)) return uri;
  const { isUnlockSuccess, password, isPDFCorrupted } = await checkPasswordPDF({ uri, mimeType: mimeType ?? '' });
  if (isUnlockSuccess) return isPdfFile(convertMimeType(mimeType)) ? InitWithLinearized.create(uri, password) : uri;
  if (isPDFCorrupted) {
    AlertService.show({ image: ImageAssets.TOAST_ERROR, ...UNREADABLE_FILE, labelButtonNo: 'Ok' });
  }
  return undefined;
}

/** The copy that the viewer has open, or a fresh one. */
async function findFile(document: DocumentDetail) {
  if (document.signedUrl?.startsWith('file:')) return document.signedUrl;
  const file = await fetchCloudDocument(document, { notCheckFileSize: true, displayPickerAlert: true });
  return file && prepare(file.filePath, document.mimeType);
}

interface StoringOptions {
  onProgress?: (share: number) => void;
  /** The upload itself failed. Whatever else stands in the way was told. */
  onFailure?: () => void;
}

/**
 * Takes the open document's file out of its cloud drive into the service's storage, where others can reach it, too. True
 * once it lies there.
 */
export async function storeCloudDocument({ onProgress, onFailure }: StoringOptions = {}): Promise<boolean> {
  const document = getState().document.documentDetail;
  if (!isInCloudDrive(document)) return true;
  if (formatToMb(document.size ?? 0) > MAXIMUM_FILE_SIZE) {
    showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE);
    return false;
  }
  const uri = await findFile(document);
  // The worker sends the file as the open document's.
  if (!uri || getState().document.documentDetail._id !== document._id) return false;
  const orgId = document.belongsTo?.workspaceId ?? undefined;
  return dispatchAndWait((resolve) =>
    uploadFileToServer({
      uri,
      orgId,
      isMyDocsInZurava: Boolean(orgId),
      onProgress: ({ loaded, total = 0 }) => total > 0 && onProgress?.(loaded / total),
      callbackSuccess: () => resolve(true),
      callbackFailure() {
        // Whoever has signed out need not hear of it.
        if (isSignedIn()) onFailure?.();
        resolve(false);
      },
    }),
  );
}

const showUploadFailed = () =>
  AlertService.show({ image: ImageAssets.TOAST_WARNING, title: 'Error', content: UPLOAD_FAILED_MESSAGE });

/** Before a document is shared, with the whole app waiting. */
export const storeForSharing = () =>
  whileLoading(setLoadingApp, () => storeCloudDocument({ onFailure: showUploadFailed }));

/** The file that must travel along when a document is copied or moved to where its drive can't be reached. */
export async function fetchFileForTransfer(document: DocumentData) {
  const file = await fetchCloudDocument(document, {
    notCheckFileSize: true,
    enableGoBack: true,
    displayPickerAlert: true,
  });
  return file && { uri: file.filePath, name: document.name, type: document.mimeType || file.mimeType };
}
