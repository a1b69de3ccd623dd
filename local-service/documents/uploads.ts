import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { checkedName } from '../database/checkedName';
import { fail } from '../database/errors';
import { newDocument } from '../database/newRecords';
import type { StoredDocument } from '../database/records';
import type { RequestContext } from '../server/RequestContext';
import { isOfType } from '../storage/fileTypes';
import { countPixels } from '../storage/imageSize';
import type { StoredFile } from '../storage/Storage';
import { announceDocument } from './documentEvents';
import { requireDocument } from './documentLookup';
import { notifyOfUpload } from './documentNotifications';
import type { Destination } from './transfer';

/** Throws if the file is empty or too large, or if its content doesn't match its type. */
export async function readFile(file: Blob): Promise<StoredFile> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  if (bytes.length === 0 || !isOfType(bytes, file.type)) {
    fail('unprocessable_error', 'The file is not what its type says.');
  }
  if (isTooLarge(bytes.length)) fail('unprocessable_error', `The file is larger than ${MAXIMUM_FILE_SIZE} MB.`);
  return { bytes, mimeType: file.type };
}

const nameOf = (file: Blob) => checkedName((file instanceof File && file.name) || 'Untitled.pdf');

/** A file of a few kilobytes can contain an image that takes seconds to decode. */
const maxPreviewPixels = 4_000_000;

/**
 * Accepts only small PNG and JPEG images as thumbnails and avatars. A large one or a malicious SVG could freeze the app
 * of everyone who sees it in a list.
 */
export const isPreview = (picture: StoredFile) =>
  /^image\/(png|jpe?g)$/.test(picture.mimeType) &&
  isOfType(picture.bytes, picture.mimeType) &&
  (countPixels(picture.bytes) ?? Number.POSITIVE_INFINITY) <= maxPreviewPixels;

export function storeThumbnail(
  { service: { storage } }: RequestContext<'storage'>,
  document: StoredDocument,
  picture: StoredFile,
) {
  storage.remove(document.thumbnail);
  document.thumbnail = '';
  if (!isPreview(picture)) return;
  document.thumbnail = storage.newKey('thumbnails', picture.mimeType === 'image/png' ? 'png' : 'jpg');
  storage.put(document.thumbnail, picture);
}

type Upload = {
  file: Blob;
  thumbnail?: Blob;
  destination: Destination;
  documentId?: string | null;
  isNotify?: boolean | null;
};

/** Stores an uploaded file as a new document, or as the content of an existing cloud document. */
export async function storeUpload(
  call: RequestContext<'live' | 'push' | 'storage'>,
  { file, thumbnail, destination, documentId, isNotify }: Upload,
) {
  const { person, service, database } = call;
  const replaced = documentId ? requireDocument(call, documentId, 'EDITOR') : undefined;
  // Check both files before storing anything, so that a rejected upload leaves nothing behind.
  const stored = await readFile(file);
  const picture = thumbnail && (await readFile(thumbnail));
  const name = nameOf(file);
  // Another user has already uploaded the file and may have changed its pages since.
  if (replaced?.service === 's3') return replaced;
  const remoteId = service.storage.newKey('documents');
  service.storage.put(remoteId, stored);
  const { bytes, mimeType } = stored;
  const content = { remoteId, size: bytes.length, mimeType, service: 's3' as const, remoteEmail: '' };
  const document = replaced
    ? Object.assign(replaced, content, { lastModify: Date.now(), enableGoogleSync: false, fileContent: undefined })
    : newDocument(database, { ...content, ...destination, name, ownerId: person._id });
  if (picture) storeThumbnail(call, document, picture);
  if (!replaced) announceDocument(service, document);
  if (isNotify) notifyOfUpload(call, document);
  return document;
}

export function sortParts(files: unknown[]): { file: Blob; thumbnail?: Blob } {
  const parts = files as { type?: string; file: Blob }[];
  const find = (kind: string) => parts.find(({ type }) => type === kind)?.file;
  return {
    file: find('document') ?? fail('invalid_input', 'The document is missing.'),
    thumbnail: find('thumbnail'),
  };
}
