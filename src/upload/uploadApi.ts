/*
 * Asks the server for signed URLs under which a document and its thumbnail can be put into
 * storage.
 */
import { query, requireData } from '@/services/requests/calls';
import * as operations from './uploadGraphql';

interface StorageUrl {
  url: string;
  fields: { key: string };
}

export interface DocumentUploadUrls {
  /**
   * Either URL can be missing. uploadDocumentWithThumbnailToS3 then skips that file.
   */
  document?: StorageUrl;
  thumbnail?: StorageUrl;
  encodedUploadData: string;
}

export const getPresignedUrlForUploadDoc = async (input: {
  documentMimeType: string;
  thumbnailMimeType: string;
  documentKey: string;
  thumbnailKey: string;
}) =>
  (
    await requireData(
      query<{ getPresignedUrlForUploadDoc?: DocumentUploadUrls }>(operations.GET_PRESIGNED_URL_UPLOAD_DOC, {
        input,
      }),
    )
  ).getPresignedUrlForUploadDoc;
