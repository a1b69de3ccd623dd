import { randomId } from '@/platform/basics/randomId';
import { prepareEngine } from '@/platform/webViews/pdfEngine';
import { getState } from '@/services/storeAccess';
import { convertMimeType, getUploadErrorMessage, UploadFileErrorMessageType } from '@/services/texts/fileNames';
import { UploadComponentRef } from '@/upload/uploadComponentRef';
import type { UploadDestination } from '@/upload/uploadDestination';
import type { UploadStackItem } from '@/upload/uploadStackItem';
import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { cacheName } from './cacheName';
import type { CloudSource } from './cloudSource';
import { cloudTexts, DOWNLOAD_FAILED, NOT_FOUND } from './cloudTexts';
import { DropboxService } from './dropboxService';
import { GoogleService } from './googleService';

const download = (source: CloudSource) =>
  source.service === 'google'
    ? GoogleService.downloadFileFromGoogleDrive(source, getState().authentication.googleAccessToken)
    : DropboxService.downloadFileFromDropbox(source);

function failureText({ service }: CloudSource, status: number) {
  if (status === 403) return 'Make sure you have download permissions for this shared file.';
  if (status === 401) return cloudTexts[service].expired;
  return status === 404 || status === 409 ? NOT_FOUND : DOWNLOAD_FAILED;
}

async function fetchFile(
  source: CloudSource,
): Promise<Pick<UploadStackItem, 'uri' | 'type' | 'size'> | { errorMessage: string }> {
  if (isTooLarge(source.size)) {
    return { errorMessage: getUploadErrorMessage(UploadFileErrorMessageType.PDF_SIZE, MAXIMUM_FILE_SIZE) };
  }
  void prepareEngine();
  try {
    const { status, filePath, mimeType, size } = await download(source);
    if (status !== 200) return { errorMessage: failureText(source, status) };
    // Dropbox doesn't return the type of a file.
    return { uri: filePath, size, type: source.service === 'google' ? convertMimeType(mimeType) : source.mimeType };
  } catch {
    return { errorMessage: DOWNLOAD_FAILED };
  }
}

/**
 * Running downloads by the start of their file name. Holds objects, because a file may be downloaded twice at the same
 * time.
 */
const activeDownloads = new Set<{ pathPrefix: string }>();

/** Sign-out keeps these files. They are uploaded when their user signs in again. */
export const isDownloading = (uri: string) => [...activeDownloads].some(({ pathPrefix }) => uri.includes(pathPrefix));

/** Downloads a file from a cloud drive and adds it to the upload queue. If the download fails, the queue shows why. */
export async function enqueueCloudFile(source: CloudSource, destination: UploadDestination & { isNotify: boolean }) {
  const coming = { pathPrefix: `/${cacheName(source.remoteId, '')}` };
  activeDownloads.add(coming);
  const fetched = await fetchFile(source);
  activeDownloads.delete(coming);
  const item: UploadStackItem = {
    ...destination,
    id: randomId(),
    uri: '',
    name: source.name,
    type: source.mimeType,
    sourceFile: source.service,
    ...fetched,
  };
  UploadComponentRef.current?.addFilesToStack([item]);
}
