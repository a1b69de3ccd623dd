/*
 * Classifies files by name, MIME type or short type, converts between these forms, and prepares
 * sizes and upload errors for display. Functions that take a file name first reduce it to a
 * lower-case extension and then look that up in the imported lists. Those that take a type mostly
 * accept both forms, such as 'application/pdf' and 'pdf'. Nothing here keeps state, and missing
 * text is accepted wherever the parameter is MaybeText.
 */
import { DocService } from '@/state/document/documentEnums';
import {
  convertMimeTypeToLowerCase,
  imageExtensions,
  mimeTypeOfExtension,
  objectFileFormatMicrosoft,
  officeExtensions,
  supportedExtensions,
} from '@/state/document/fileNameExtension';
import { ImageAssets } from '@/ui/images/imageAssets';
import { SPECIAL_CHARACTER_REGEX } from './linkPatterns';

type MaybeText = string | undefined;

/**
 * These are MIME types, not extensions. 'image/jpg' has the form that convertMimeType builds by
 * putting 'image/' before a short type.
 */
export const fullImageExtensions = ['image/jpg', 'image/jpeg', 'image/png'];

export const objectConvertFileTypeBeforeUpload: Partial<Record<string, string>> = {
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
};

/**
 * The cast holds only while the map has all three keys; a missing one would put undefined into the
 * array.
 */
export const getArrayFilesOffice = () =>
  ['docx', 'xlsx', 'pptx'].map((extension) => objectConvertFileTypeBeforeUpload[extension] as string);

/** Returns the short type for display, such as "PDF" or "DOCX". */
export const convertMimeTypeToUpperCase = (type: MaybeText) => convertMimeTypeToLowerCase(type).toUpperCase();

export const isOfficeFile = (type: MaybeText) =>
  Boolean(type) &&
  (Boolean(objectFileFormatMicrosoft[(type as string).toLowerCase()]) ||
    officeExtensions.includes(convertMimeTypeToLowerCase(type)));

/**
 * Needs a MIME type: 'IMAGE/PNG' counts, the short type 'png' doesn't.
 */
export const isImage = (type: MaybeText) => Boolean(type?.toLowerCase().includes('image'));
/**
 * Compares exactly, including case. convertMimeType turns 'PDF' into 'application/pdf', which
 * matches.
 */
export const isPdfFile = (type: MaybeText) => type === 'application/pdf' || type === 'pdf';
export const canBeUpload = (type: MaybeText) => supportedExtensions.includes(convertMimeTypeToLowerCase(type));

/** Returns the MIME type of a short type. MIME types are returned unchanged. */
export function convertMimeType(type: MaybeText) {
  const plain = type?.toLowerCase().trim() ?? '';
  if (plain.includes('application/') || plain.includes('image/')) return plain;
  if (plain === 'pdf') return 'application/pdf';
  // A short type that is in neither list comes back trimmed and in lower case, and undefined as an
  // empty string.
  return imageExtensions.includes(plain) ? `image/${plain}` : (objectConvertFileTypeBeforeUpload[plain] ?? plain);
}

export function getNameWithoutTypeFile(name: MaybeText) {
  const dot = name?.lastIndexOf('.') ?? -1;
  // Cuts at the last dot only, so 'report.final.pdf' becomes 'report.final'. A dot at index 0
  // doesn't count, which keeps '.env' whole.
  return dot > 0 ? (name as string).slice(0, dot) : (name ?? '');
}

/** Returns the extension in lower case, or the whole name if it has no dot. */
export const getExtensionFromFileName = (name: MaybeText) =>
  (name ?? '').slice((name ?? '').lastIndexOf('.') + 1).toLowerCase();

export const getMimeTypeFromString = (name: MaybeText) =>
  name ? mimeTypeOfExtension(getExtensionFromFileName(name)) : '';

export function getShortMimeTypeFromString(name: MaybeText) {
  const extension = getExtensionFromFileName(name);
  // A name without a dot arrives here whole, so 'report' has to be checked against the list
  // instead of being taken for an extension.
  return supportedExtensions.includes(extension) ? extension : '';
}

/** Returns an empty string for everything but data URLs. */
export const getShortMimeTypeFromBase64DataUrl = (url: string) => /^data:([^;,]*);base64,/.exec(url)?.[1] ?? '';

/**
 * Replaces each character separately, so 'a&&b' becomes 'a__b'. Dots stay, and with them the
 * extension. Undefined is returned as it is, which the type parameter passes on to the caller.
 */
export const replaceSpecialCharacterOfDocumentName = <Name extends MaybeText>(name: Name) =>
  name?.replace(SPECIAL_CHARACTER_REGEX, '_') as Name;

/** Returns the logo of the service that stores the document. */
export function checkStorageLocation(service: MaybeText) {
  if (service === DocService.GOOGLE) return ImageAssets.LOGO_GOOGLE_DRIVE;
  return service === DocService.DROPBOX ? ImageAssets.LOGO_DROPBOX : ImageAssets.TAVIX_SYMBOL;
}

/**
 * Counts 1024 * 1024 bytes to the megabyte, so it doesn't reverse convertMbToKb: 10 MB become
 * 10000000 bytes there, and about 9.54 here.
 */
export const formatToMb = (bytes: number) => bytes / 1024 / 1024;

/** Converts decimal megabytes to bytes, despite its name. */
export const convertMbToKb = (megabytes: number) => megabytes * 1000000;

/**
 * The index is the power of 1024 that convertSize computes, so the order matters.
 */
const UNITS = ['B', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'];

/** Formats a file size for the user, such as "1.3 KB". */
export function convertSize(bytes: number | undefined, decimals = 1) {
  if (!bytes) return '0 KB';
  // For 1300 bytes the quotient is about 1.03, so the unit is 1, 'KB'.
  const unit = Math.floor(Math.log(bytes) / Math.log(1024));
  // Zero decimals count as one, because 0 is falsy.
  const precision = 10 ** (decimals || 1);
  // 1300 / 1024 is about 1.27; times 10 and rounded it is 13, which gives 1.3. Trailing zeros
  // disappear: 2048 bytes are '2 KB'.
  const value = Math.round((bytes / 1024 ** unit) * precision) / precision;
  return `${value} ${UNITS[unit]}`;
}

export const UploadFileErrorMessageType = {
  PDF_SIZE: 'fileSize',
  DAILY_DOCUMENT_UPLOAD: 'daily_document_upload_limit',
  DEFAULT: 'default',
} as const;

/**
 * The limit is in megabytes and appears only in the size message, so callers must pass it for
 * PDF_SIZE. An unknown kind gets the general message, as DEFAULT does.
 */
export function getUploadErrorMessage(kind: string, limit = 0) {
  if (kind === UploadFileErrorMessageType.PDF_SIZE) {
    return `File size must be less than ${limit} MB`;
  }
  return kind === UploadFileErrorMessageType.DAILY_DOCUMENT_UPLOAD
    ? 'Daily document uploads reached the limit. Try again tomorrow.'
    : 'Please try to upload the document again';
}
