/*
 * Turns an image in a data URL into a file in the storage. The data is written to a cache file,
 * resized to fit the limits below and sent to a presigned URL, and the caller gets the URLs that
 * belong to it. Each function deletes the temporary file it made, whether or not the upload
 * worked.
 */
import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { resizeImage } from '@/platform/files/imageResizer';
import { ERROR_MIMETYPE_UNAVAILABLE } from '@/platform/settings/configuration';
import { getShortMimeTypeFromBase64DataUrl } from '@/services/texts/fileNames';
import { extensionOfMimeType } from '@/state/document/fileNameExtension';
import { uploadFileToS3 } from '@/upload/storageUpload';
import {
  getPresignedUrlForDocumentImage,
  getPresignedUrlForSignature,
  type ImageUploadUrls,
} from '../session/viewerApi';

export const STAMP_IMAGE_SIZE = 800;
export const STAMP_IMAGE_QUALITY = 80;

/**
 * An empty answer becomes an error that names the request, so callers can rely on having URLs.
 */
async function fetchUploadUrls(documentId: string, mimeType: string, isSignature: boolean) {
  const uploadUrls = isSignature
    ? await getPresignedUrlForSignature(mimeType)
    : await getPresignedUrlForDocumentImage({ documentId, mimeType });
  if (!uploadUrls) {
    const request = isSignature ? 'getPresignedUrlForSignature' : 'getPresignedUrlForDocumentImage';
    throw new Error(`${request} return empty data`);
  }
  return uploadUrls;
}

interface ImageFile {
  uri: string;
  mimeType: string;
  isPng: boolean;
}

/**
 * Deletes only its scaled copy. The source file belongs to the caller.
 */
async function resizeAndUpload(documentId: string, image: ImageFile, isSignature: boolean): Promise<ImageUploadUrls> {
  const scaled = await resizeImage({
    uri: image.uri,
    maxWidth: STAMP_IMAGE_SIZE,
    maxHeight: STAMP_IMAGE_SIZE,
    quality: STAMP_IMAGE_QUALITY,
    format: image.isPng ? 'png' : 'jpeg',
  });
  try {
    const uploadUrls = await fetchUploadUrls(documentId, image.mimeType, isSignature);
    const { status } = await uploadFileToS3(uploadUrls.putSignedUrl, scaled.uri, image.mimeType);
    // A URL without an image would show all users an empty stamp.
    if (status < 200 || status > 299) throw new Error(`The storage refused the picture: ${status}`);
    return uploadUrls;
  } finally {
    await discardFile(scaled.uri);
  }
}

export async function uploadDataUrlImage(documentId: string, dataUrl: string, isSignature = false) {
  const mimeType = getShortMimeTypeFromBase64DataUrl(dataUrl);
  const extension = extensionOfMimeType(mimeType);
  if (!extension) {
    const error = new Error(`Cannot find extension from mime type: ${mimeType}`);
    // `convert` in the stamp service recognizes this name and doesn't offer a retry.
    error.name = ERROR_MIMETYPE_UNAVAILABLE;
    throw error;
  }
  // The random name keeps the files of different uploads apart.
  const uri = `${fileStore.cacheDirectory}${randomId()}.${extension}`;
  try {
    // Inside the `try`, so that a partly written file is deleted, too.
    await fileStore.copy(dataUrl, uri);
    return await resizeAndUpload(documentId, { uri, mimeType, isPng: extension === 'png' }, isSignature);
  } finally {
    await discardFile(uri);
  }
}
