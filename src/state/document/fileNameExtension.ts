import mimeTypes from 'mime-db';

/** Maps MIME types of office files to short types. Case-sensitive. */
export const objectFileFormatMicrosoft: Readonly<Record<string, string | undefined>> = {
  'application/msword': 'doc',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'docx',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.template': 'dotx',
  'application/vnd.ms-word.document.macroEnabled.12': 'docm',
  'application/vnd.ms-word.template.macroEnabled.12': 'dotm',
  'application/vnd.ms-excel': 'xls',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet': 'xlsx',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.template': 'xltx',
  'application/vnd.ms-excel.sheet.macroEnabled.12': 'xlsm',
  'application/vnd.ms-excel.template.macroEnabled.12': 'xltm',
  'application/vnd.ms-excel.addin.macroEnabled.12': 'xlam',
  'application/vnd.ms-excel.sheet.binary.macroEnabled.12': 'xlsb',
  'application/vnd.ms-powerpoint': 'ppt',
  'application/vnd.openxmlformats-officedocument.presentationml.presentation': 'pptx',
  'application/vnd.openxmlformats-officedocument.presentationml.template': 'potx',
  'application/vnd.openxmlformats-officedocument.presentationml.slideshow': 'ppsx',
  'application/vnd.ms-powerpoint.addin.macroEnabled.12': 'ppam',
  'application/vnd.ms-powerpoint.presentation.macroEnabled.12': 'pptm',
  'application/vnd.ms-powerpoint.template.macroEnabled.12': 'potm',
  'application/vnd.ms-powerpoint.slideshow.macroEnabled.12': 'ppsm',
  'application/vnd.ms-access': 'mdb',
};

export const imageExtensions = ['jpg', 'jpeg', 'png'];
export const officeExtensions = ['docx', 'xlsx', 'pptx'];

/** Short types of files that the app can upload and open. */
export const supportedExtensions = ['pdf', ...officeExtensions, ...imageExtensions];

/** Returns the short type, such as "pdf" or "docx", of a MIME type or short type. */
export function convertMimeTypeToLowerCase(type?: string) {
  if (!type) return '';
  const office = objectFileFormatMicrosoft[type];
  if (office) return office;
  const plain = type.toLowerCase().trim();
  return plain.includes('image/') ? plain.replace('image/', '') : plain.replace('application/', '');
}

let typeByExtension: Map<string, string> | undefined;

function indexTypes() {
  const index = new Map<string, string>();
  for (const [type, { extensions = [] }] of Object.entries(mimeTypes)) {
    for (const extension of extensions) {
      if (!index.has(extension)) index.set(extension, type);
    }
  }
  return index;
}

export function mimeTypeOfExtension(extension: string) {
  typeByExtension ??= indexTypes();
  return typeByExtension.get(extension.toLowerCase());
}

export function extensionOfMimeType(type?: string) {
  const plain = type?.toLowerCase().trim() ?? '';
  // Not a registered MIME type, but the app uses it for images named .jpg.
  if (plain === 'image/jpg') return 'jpg';
  return mimeTypes[plain]?.extensions?.[0];
}

/** Google Docs and Sheets have no file format of their own, so they are exported as office files. */
const exportedExtension: Record<string, string | undefined> = { gdoc: 'docx', gsheet: 'xlsx' };

function completeName(name: string, mimeType: string | undefined, otherExtensions: string[]) {
  const registered = extensionOfMimeType(mimeType) ?? 'pdf';
  const extension = exportedExtension[registered] ?? registered;
  const ownExtension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';
  return [extension, ...otherExtensions].includes(ownExtension) ? name : `${name}.${extension}`;
}

/** Returns the name with the right extension for saving or uploading. An existing extension isn't repeated. */
export const getFilenameWithExtension = (name: string, mimeType?: string) =>
  completeName(name, mimeType, supportedExtensions);

/**
 * Returns the new file name after the user has renamed a document. An extension of another type is part of the typed
 * name, as in "Notes.docx.pdf".
 */
export const getRenamedFilename = (name: string, mimeType?: string) =>
  completeName(name, mimeType, extensionOfMimeType(mimeType) ? [] : supportedExtensions);
