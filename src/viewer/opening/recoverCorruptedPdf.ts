import { versionOf } from '@/cloud/fileVersions';
import { rememberOpenedVersion, writeToDrive } from '@/cloud/writeToDrive';
import { PDFRecoveryService } from '@/services/nativeModules';
import { getState } from '@/services/storeAccess';
import { formatToMb } from '@/services/texts/fileNames';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocService } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { thumbnailGenerator } from '@/upload/thumbnailGenerator';
import { uploadThumbnail } from '@/upload/uploadThumbnail';

/**
 * Replaces the damaged file in Google Drive, unless that is another one. Errors are ignored: the repaired file opens
 * here anyway.
 */
function writeBack(document: DocumentDetail, uri: string) {
  const { name = '', mimeType } = document;
  void writeToDrive(document, async () => ({ uri, name, type: mimeType || 'application/pdf' }));
}

/** Repairs a downloaded file in place. Resolves to true if it can be opened. */
export async function recoverCorruptedPdf(document: DocumentDetail, url: string): Promise<boolean> {
  const type = document.mimeType;
  const attributes = {
    source: document.service ?? '',
    TavixFileId: document._id ?? '',
    sizeMB: formatToMb(document.size ?? 0).toFixed(2),
    documentType: type ? convertMimeTypeToLowerCase(type) : 'null',
  };
  const track = (event: string) => TrackingEvent.logEvent(event, attributes, getState().authentication.currentUser);
  void track(TRACKING_EVENT.PDF_CORRUPTED);
  const isInGoogleDrive = document.service === DocService.GOOGLE;
  // The file may have been damaged on its way here. Then the one in the drive has another hash and isn't replaced.
  if (isInGoogleDrive) rememberOpenedVersion(document._id ?? '', await versionOf(url, 'google'));
  try {
    await PDFRecoveryService.recoverPDFFile({ uri: url });
    if (isInGoogleDrive) writeBack(document, url);
    // If rendering fails, the old thumbnail stays. Protected files can't be rendered without their password.
    const thumbnail = await thumbnailGenerator(url, convertMimeTypeToLowerCase(type) || 'pdf').catch(() => undefined);
    if (thumbnail) uploadThumbnail(document._id ?? '', thumbnail.uri).catch(() => {});
    void track(TRACKING_EVENT.CORRUPTED_PDF_RESTORED);
    return true;
  } catch {
    return false;
  }
}
