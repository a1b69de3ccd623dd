import { firstPage } from '@/documents/documentListRequest';
import { getDocumentsApi } from '@/documents/documentsApi';
import { dropFile } from '@/platform/dropFile';
import { fileStore } from '@/platform/fileStore';
import { acquireLock } from '@/platform/lock';
import { ToastService } from '@/services/dialogs/toastService';
import { getState } from '@/services/storeAccess';
import { getCurrentOrgUser } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { DocumentData } from '@/state/records';
import { Text } from '@/ui/components/Text';
import { uploadFile } from '@/upload/uploadPipeline';
import type { UploadStackItem } from '@/upload/uploadStackItem';
import { type BufferedEdits, readStoredEdits, storeEdits } from './deviceEdits';
import { replayEdits } from './replayEdits';

/** A file of the device on its way to the service. Its own copy outlives the app and a sign-out. */
export interface BackgroundUploadRecord extends UploadStackItem {
  password?: string;
  /** It never goes up under another person's account. */
  ownerId: string;
  /** Milliseconds since the epoch. */
  startedAt: number;
  /** What the service has made of the file: only the edits are still to be told. */
  document?: Partial<DocumentData>;
  /** Another file that was waiting when this one came. */
  earlier?: { record: BackgroundUploadRecord; edits: BufferedEdits };
}

const KEY = StorageKey.dataUploadBackground;
const NETWORK_ERROR = 'Network Error';
const DEFAULT_TEXT = 'Unable to save document to Tavix. Please try re-uploading the document at a later time.';

/** For copies that nobody but their upload needs. */
export const uploadFolder = `${fileStore.documentDirectory}uploads/`;

const readRecord = (): BackgroundUploadRecord | undefined =>
  JSON.parse(LocalStorageService.getString(KEY) || 'null') ?? undefined;

const nothing: BufferedEdits = { changes: [], fields: [] };

/** A file that waited before this one is the next again. */
async function forget({ uri, earlier }: BackgroundUploadRecord) {
  LocalStorageService.save(KEY, earlier ? JSON.stringify(earlier.record) : '');
  storeEdits(earlier?.edits ?? nothing);
  await dropFile(uri);
}

/** Clocks differ a little. */
const TOLERANCE_MS = 60_000;

/** The service may have taken the file in an earlier run, and only its answer was lost. */
async function findArrived({ name, size, orgId, startedAt }: BackgroundUploadRecord) {
  const { getDocuments } = await getDocumentsApi({ ...firstPage, orgId, tab: DocumentFilterTypes.MyDocument });
  return getDocuments.documents.find(
    (document) =>
      document.name === name && document.size === size && Number(document.createdAt) > startedAt - TOLERANCE_MS,
  );
}

const send = (record: BackgroundUploadRecord) =>
  new Promise<Partial<DocumentData>>((resolve, reject) => {
    const ignore = () => {};
    void uploadFile(
      record,
      {
        updateProgressBar: ignore,
        setThumbnail: ignore,
        setCancelTokenSource: ignore,
        uploadSuccess: resolve,
        uploadFailure: (message) => reject(new Error(message)),
      },
      Promise.resolve(),
      record.password,
    );
  });

function SavedNotice() {
  const workspace = getCurrentOrgUser(getState());
  return workspace.isPersonal ? (
    <Text>
      {'Document has been uploaded to '}
      <Text bold>Personal Documents</Text>
    </Text>
  ) : (
    <Text>
      {'Document has been saved to '}
      <Text bold>Personal Documents</Text>
      {' in '}
      <Text bold>{workspace.name}</Text>
      {' Zurava'}
    </Text>
  );
}

/** The new document; nothing when it has to wait for a connection, or was refused and told so. */
async function upload(record: BackgroundUploadRecord, readEdits: () => BufferedEdits, beforeReplay?: () => void) {
  try {
    const document = record.document ?? (await send(record));
    // The next run would make a second document of it, if this one ended now.
    LocalStorageService.save(KEY, JSON.stringify({ ...record, document }));
    beforeReplay?.();
    await replayEdits(readEdits(), document);
    await forget(record);
    ToastService.success({ renderContent: SavedNotice });
    return document;
  } catch (error) {
    const { message } = error as Error;
    // Its record stays: the document list takes it up again.
    if (message === NETWORK_ERROR) return undefined;
    await forget(record);
    ToastService.error({ msg: message || DEFAULT_TEXT });
    throw error;
  }
}

/** One such upload at a time, in all tabs together. */
async function alone<Result>(work: () => Promise<Result>) {
  const release = await acquireLock('tavix-background-upload');
  try {
    return await work();
  } finally {
    release();
  }
}

/** Fails when the service has refused the file. */
export const startUpload = (
  record: BackgroundUploadRecord,
  edits: BufferedEdits & { isKept: boolean },
  beforeReplay: () => void,
) =>
  alone(() => {
    const waiting = readRecord();
    const earlier = waiting && { record: waiting, edits: readStoredEdits() };
    const newest = { ...record, earlier };
    LocalStorageService.save(KEY, JSON.stringify(newest));
    storeEdits(edits);
    edits.isKept = true;
    return upload(newest, () => edits, beforeReplay).finally(() => {
      edits.isKept = readRecord()?.id === record.id;
    });
  });

/** Takes up what earlier runs, or a lost connection, have left. */
export const resumeUpload = () =>
  alone(async () => {
    for (;;) {
      const record = readRecord();
      if (!record || record.ownerId !== getState().authentication.currentUser._id) return;
      const document = record.document ?? (await findArrived(record).catch(() => undefined));
      // Refused: the person knows.
      await upload({ ...record, document }, readStoredEdits).catch(() => {});
      // Without a connection the others wait, too.
      if (readRecord()?.id === record.id) return;
    }
  });
