import { fileStore } from '@/platform/fileStore';
import { apiEndpoint } from '@/services/endpoints';
import { convertMimeTypeToLowerCase, formatToMb } from '@/services/fileNames';
import { PDFRecoveryService } from '@/services/nativeModules';
import { api } from '@/services/restClient';
import { dispatch, getState } from '@/services/storeAccess';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { updateDocumentThumbnail } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { thumbnailGenerator } from '@/upload/thumbnailGenerator';

async function replaceThumbnail(documentId: string, uri: string) {
  const form = new FormData();
  const file = { uri, name: `${documentId}.jpeg`, type: 'image/jpeg' };
  form.append('documentId', documentId);
  form.append('thumbnailFile', await fileStore.toFormPart(file));
  const { data: thumbnailUrl } = await api.post<string>(apiEndpoint.document.uploadThumbnail, form);
  dispatch(updateDocumentThumbnail({ documentId, thumbnailUrl }));
}

/** Repairs a downloaded file in place. Answers whether it can be opened now. */
export async function recoverCorruptedPdf(document: DocumentDetail, address: string): Promise<boolean> {
  const type = document.mimeType;
  const attributes = {
    source: document.service ?? '',
    TavixFileId: document._id ?? '',
    sizeMB: formatToMb(document.size ?? 0).toFixed(2),
    documentType: type ? convertMimeTypeToLowerCase(type) : 'null',
  };
  const track = (event: string) => TrackingEvent.logEvent(event, attributes, getState().authentication.currentUser);
  void track(TRACKING_EVENT.PDF_CORRUPTED);
  try {
    await PDFRecoveryService.recoverPDFFile({ uri: address });
    const { uri } = await thumbnailGenerator(address, convertMimeTypeToLowerCase(type) || 'pdf');
    // The document opens also with its old picture.
    replaceThumbnail(document._id ?? '', uri).catch(() => {});
    void track(TRACKING_EVENT.CORRUPTED_PDF_RESTORED);
    return true;
  } catch {
    return false;
  }
}
