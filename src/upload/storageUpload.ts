import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { resizeImage } from '@/platform/files/imageResizer';
import { apiEndpoint } from '@/services/rest/endpoints';
import { api } from '@/services/rest/restClient';
import type { AtPageRevision, PageChange } from '@/xfdf/pageSteps';
import { getPresignedUrlForUploadDoc } from './uploadApi';

const STORED_THUMBNAIL = { maxWidth: 300, maxHeight: 300, quality: 80 };

/** Uploads a local file to a signed storage URL. The caller checks the status. */
export const uploadFileToS3 = (url: string, localPath: string, contentType?: string) =>
  fileStore.putFile(url, localPath, contentType ? { 'Content-Type': contentType } : {});

interface EditedFile {
  thumbnailPath: string;
  thumbnailRemoteId: string;
  documentPath: string;
  documentMimeType: string;
  remoteId: string;
}

/** Uploads an edited file and its thumbnail. They only take effect once `encodedUploadData` is sent to the server. */
export async function uploadDocumentWithThumbnailToS3(file: EditedFile) {
  const format = file.thumbnailPath.endsWith('.png') ? 'png' : 'jpeg';
  const thumbnailMimeType = `image/${format}`;
  const urls = await getPresignedUrlForUploadDoc({
    thumbnailMimeType,
    documentMimeType: file.documentMimeType,
    thumbnailKey: file.thumbnailRemoteId,
    documentKey: file.remoteId,
  });
  if (!urls) throw new Error('Empty response');

  const sendThumbnail = async () => {
    const thumbnail = await resizeImage({ uri: file.thumbnailPath, format, ...STORED_THUMBNAIL });
    try {
      if (urls.thumbnail?.url) await uploadFileToS3(urls.thumbnail.url, thumbnail.uri, thumbnailMimeType);
    } finally {
      await discardFile(thumbnail.uri);
    }
  };
  const sendDocument = async () => {
    if (!urls.document?.url) return;
    const { status } = await uploadFileToS3(urls.document.url, file.documentPath, file.documentMimeType);
    if (status !== 200) throw new Error('Upload document failed');
  };
  await Promise.all([sendThumbnail(), sendDocument()]);
  return urls;
}

/** The page revision of the file, and the page change that storing it causes. For servers that number page changes. */
export interface StoredPages extends AtPageRevision {
  changeId?: string;
  pageChange?: string | Pick<PageChange, 'type' | 'option' | 'deletedAnnotIds' | 'redactedAreas'>;
}

export const syncFileToS3V2 = (body: { documentId: string; encodedUploadData: string } & StoredPages) =>
  api.post(apiEndpoint.document.syncFileS3V2, body, { headers: { 'Content-Type': 'application/json' } });
