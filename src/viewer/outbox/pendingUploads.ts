import { discardFile } from '@/platform/discardFile';
import { fileStore } from '@/platform/fileStore';
import { keyValueStore } from '@/platform/keyValueStore';
import { isBrowser } from '@/platform/platformInfo';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { DocumentData } from '@/state/records';
import type { UploadStackItem } from '@/upload/uploadStackItem';
import type { EmittedChange } from '@/viewer-bridge/ViewerContext';
import { readUnopenedFiles } from './unopenedFiles';

/** A change of the annotations in a file that the service doesn't know yet. */
export type BufferedChange = Pick<
  EmittedChange,
  'annotationType' | 'action' | 'xfdfCommand' | 'comment' | 'imageRemoteId'
> & { annotationIds: string[] };

interface BufferedField {
  annotationId: string;
  xfdf: string;
}

export interface BufferedEdits {
  changes: BufferedChange[];
  fields: BufferedField[];
}

/** A file of the device on its way to the service. Its own copy outlives the app and a sign-out. */
export interface BackgroundUploadRecord extends UploadStackItem {
  password?: string;
  /** Milliseconds since the epoch. */
  startedAt: number;
  /** It was sent before, and may have arrived. */
  isTried?: boolean;
  /** What the service has made of the file: only the edits are still to be told. */
  document?: Partial<DocumentData>;
  /** Another file that was waiting when this one came. */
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

/** Of everybody who uses this device, newest first. */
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
    // Other tabs take a record that is written for one that waits for them.
    if (LocalStorageService.getString(key) !== text) keyValueStore.set(key, text);
  }
}

export const findPendingUpload = (id?: string) => readPendingUploads().find(({ record }) => record.id === id);

export const addPendingUpload = (file: PendingUpload) => write([file, ...readPendingUploads()]);

/** One that doesn't wait any more stays gone. */
export const changePendingUpload = (id: string, change: (file: PendingUpload) => PendingUpload) =>
  write(readPendingUploads().map((file) => (file.record.id === id ? change(file) : file)));

/** The service has it, or can never take it. */
export async function removePendingUpload({ id, uri }: BackgroundUploadRecord) {
  write(readPendingUploads().filter(({ record }) => record.id !== id));
  await discardFile(uri);
}

/** For copies that nobody but their upload needs. */
export const uploadFolder = `${fileStore.documentDirectory}uploads/`;

const OWN_COPY = /^(uploads\/)?[\da-f-]{36}\.[a-z\d]+$/;
const DAY = 24 * 60 * 60 * 1000;

/** At start: copies of files from outside that no record names. The app ended over them. */
export async function deleteOrphanedFiles() {
  const files = await fileStore.list(fileStore.documentDirectory);
  const kept = [
    ...readPendingUploads().map(({ record }) => record.uri),
    ...readUnopenedFiles().map(({ file }) => file.urlLocal),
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
