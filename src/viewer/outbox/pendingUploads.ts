import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { isBrowser } from '@/platform/platformInfo';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { DocumentData } from '@/state/records';
import type { UploadStackItem } from '@/upload/uploadStackItem';
import type { BufferedEdits } from './bufferedEdits';
import { readUnopened } from './unopenedFiles';

/** A local file that is being uploaded. Its copy survives app restarts and sign-outs. */
export interface BackgroundUploadRecord extends UploadStackItem {
  password?: string;
  /** IDs of similar documents that existed before the first attempt to upload the file. Undefined until then. */
  earlierIds?: string[];
  /** The document created from the file. Only the edits remain to be sent. */
  document?: Partial<DocumentData>;
  /** The next older pending upload. */
  earlier?: PendingUpload;
}

export interface PendingUpload {
  record: BackgroundUploadRecord;
  edits: BufferedEdits;
}

const {
  dataUploadBackground: RECORD,
  dataAnnotationUploadBackground: CHANGES,
  dataFormFieldUploadBackground: FIELDS,
} = StorageKey;

const read = (key: StorageKey) => JSON.parse(LocalStorageService.getString(key) || 'null') ?? undefined;

/** Pending uploads of all users of this device, newest first. */
export function readPendingUploads(): PendingUpload[] {
  const record: BackgroundUploadRecord | undefined = read(RECORD);
  const edits = { changes: read(CHANGES) ?? [], fields: read(FIELDS) ?? [] };
  const files: PendingUpload[] = [];
  for (let file = record && { record, edits }; file; file = file.record.earlier) files.push(file);
  return files;
}

function write(files: PendingUpload[]) {
  const newest = files.reduceRight<PendingUpload | undefined>(
    (earlier, { record, edits }) => ({ record: { ...record, earlier }, edits }),
    undefined,
  );
  const texts: [StorageKey, string][] = [
    [RECORD, newest ? JSON.stringify(newest.record) : ''],
    [CHANGES, JSON.stringify(newest?.edits.changes ?? [])],
    [FIELDS, JSON.stringify(newest?.edits.fields ?? [])],
  ];
  for (const [key, text] of texts) {
    // Don't write unchanged records: each write makes other tabs resume their uploads.
    if (LocalStorageService.getString(key) !== text) keyValueStore.set(key, text);
  }
}

export const findPendingUpload = (id?: string) => readPendingUploads().find(({ record }) => record.id === id);

export const addPendingUpload = (file: PendingUpload) => write([file, ...readPendingUploads()]);

/** Does nothing if the upload is no longer pending. */
export const changePendingUpload = (id: string, change: (file: PendingUpload) => PendingUpload) =>
  write(readPendingUploads().map((file) => (file.record.id === id ? change(file) : file)));

/** Called when the file is uploaded or can never be. */
export async function removePendingUpload({ id, uri }: BackgroundUploadRecord) {
  write(readPendingUploads().filter(({ record }) => record.id !== id));
  await discardFile(uri);
}

/** Folder for copies that are deleted after their upload. */
export const uploadFolder = `${fileStore.documentDirectory}uploads/`;

const OWN_COPY = /^(uploads\/)?[\da-f-]{36}\.[a-z\d]+$/;
const DAY = 24 * 60 * 60 * 1000;

/** Deletes copies of opened files that no record refers to, because the app was killed. Runs on app start. */
export async function deleteOrphanedFiles() {
  const files = await fileStore.list(fileStore.documentDirectory);
  const kept = [
    ...readPendingUploads().map(({ record }) => record.uri),
    ...readUnopened().flatMap(({ file }) => file?.urlLocal ?? []),
  ];
  const waiting = new Set(kept.map((uri) => uri.split('/').pop()));
  const forgotten = files.filter(({ uri, modifiedAt }) => {
    const isOwnCopy = OWN_COPY.test(uri.slice(fileStore.documentDirectory.length));
    // Another tab may have it open.
    const isInUse = isBrowser && Date.now() - modifiedAt < DAY;
    return isOwnCopy && !isInUse && !waiting.has(uri.split('/').pop());
  });
  await Promise.all(forgotten.map(({ uri }) => discardFile(uri)));
}
