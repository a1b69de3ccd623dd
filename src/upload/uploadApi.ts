import { query, requireData } from '@/services/requests/calls';
import * as operations from './uploadOperations';

interface StorageAddress {
  url: string;
  fields: { key: string };
}

export interface DocumentUploadAddresses {
  document?: StorageAddress;
  thumbnail?: StorageAddress;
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
      query<{ getPresignedUrlForUploadDoc?: DocumentUploadAddresses }>(operations.GET_PRESIGNED_URL_UPLOAD_DOC, {
        input,
      }),
    )
  ).getPresignedUrlForUploadDoc;
