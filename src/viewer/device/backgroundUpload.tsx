import { firstPage } from '@/documents/documentListRequest';
import { getDocumentsApi } from '@/documents/documentsApi';
import { ConnectionFailure } from '@/platform/fetchWithTimeout';
import { haveSameContent } from '@/platform/haveSameContent';
import { acquireLock } from '@/platform/lock';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errorTables';
import { isConnectionFailure } from '@/services/handleError';
import { assertCurrentUser, isCurrentUser, runAsUser, UserChangedError } from '@/services/requests/currentUser';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import type { DocumentData } from '@/state/records';
import { timeOf } from '@/state/timeOf';
import { Text } from '@/ui/components/Text';
import { zuravaName } from '@/upload/uploadDestination';
import { UnacceptableFile, uploadFile } from '@/upload/uploadPipeline';
import type { FailureKind } from '@/upload/uploadQueue';
import type { DeviceEdits } from '../outbox/deviceEdits';
import {
  addPendingUpload,
  type BackgroundUploadRecord,
  changePendingUpload,
  findPendingUpload,
  readPendingUploads,
  removePendingUpload,
} from '../outbox/pendingUploads';
import { replayEdits } from './replayEdits';

export const UPLOAD_FAILED_TEXT =
  'Unable to save document to Tavix. Please try re-uploading the document at a later time.';

/** Clocks differ a little. */
const TOLERANCE_MS = 60_000;

/** The service may have taken the file before, and only its answer was lost. */
async function findUploadedDocument({ isTried, name, size, orgId, startedAt, uri }: BackgroundUploadRecord) {
  if (!isTried) return undefined;
  const { getDocuments } = await getDocumentsApi({ ...firstPage, orgId, tab: DocumentFilterTypes.MyDocument });
  for (const document of getDocuments.documents) {
    const isAlike =
      document.name === name && document.size === size && timeOf(document.createdAt) > startedAt - TOLERANCE_MS;
    // Forms and scans of one kind are often alike.
    if (isAlike && document.signedUrl && (await haveSameContent(uri, document.signedUrl))) return document;
  }
  return undefined;
}

function toError(message: string, kind: FailureKind) {
  if (kind === 'forGood') return new UnacceptableFile(message);
  if (kind === 'signedOut') return new UserChangedError();
  return kind === 'unanswered' ? new ConnectionFailure() : new Error(message);
}

let interrupt = () => {};

/** The running upload waits from now on: its owner has left, and the next person's files want their turn. */
export const interruptUpload = () => interrupt();

function send(record: BackgroundUploadRecord) {
  changePendingUpload(record.id, (file) => ({ ...file, record: { ...file.record, isTried: true } }));
  return new Promise<Partial<DocumentData>>((resolve, reject) => {
    const ignore = () => {};
    let isInterrupted = false;
    let cancel = ignore;
    interrupt = () => {
      isInterrupted = true;
      cancel();
      reject(new UserChangedError());
    };
    void uploadFile(
      record,
      {
        updateProgressBar: ignore,
        setThumbnail: ignore,
        setCancelTokenSource: (source) => {
          cancel = () => source.cancel();
          if (isInterrupted) cancel();
        },
        uploadSuccess: resolve,
        uploadFailure: (message, kind) => reject(toError(message, kind)),
      },
      Promise.resolve(),
      record.password,
    );
  });
}

/** Without a response the file may have arrived: the user then needn't meet it in the list while its edits still wait. */
const sendAndVerify = (record: BackgroundUploadRecord) =>
  send(record).catch(async (failure: Error) => {
    const look = () => findUploadedDocument({ ...record, isTried: true });
    const arrived = isConnectionFailure(failure) && (await runAsUser(record.ownerId, look).catch(() => undefined));
    if (!arrived) throw failure;
    return arrived;
  });

const SavedNotice = ({ orgId }: BackgroundUploadRecord) =>
  orgId ? (
    <Text>
      {'Document has been saved to '}
      <Text bold>Personal Documents</Text>
      {' in '}
      <Text bold>{zuravaName(orgId)}</Text>
      {' Zurava'}
    </Text>
  ) : (
    <Text>
      {'Document has been uploaded to '}
      <Text bold>Personal Documents</Text>
    </Text>
  );

/** Tried again with every showing of the list, a file's failure is told once in a run. */
const notifiedIds = new Set<string>();

function showUploadPostponed(id: string, message: string) {
  if (notifiedIds.has(id)) return;
  notifiedIds.add(id);
  const reason = message.replace(/\.$/, '');
  ToastService.error({ msg: `${reason}. The file is kept on this device and will be uploaded later.` });
}

interface Options {
  /** From here on nothing more may be drawn in the old file. */
  beforeReplay?: () => void;
  onFailure?: (message: string) => void;
}

/** The new document; nothing while the file has to wait. Fails when it is given up: the person knows. */
async function upload(id: string, { beforeReplay, onFailure }: Options = {}) {
  const record = findPendingUpload(id)?.record;
  // Another tab was faster.
  if (!record) return undefined;
  const { ownerId } = record;
  try {
    assertCurrentUser(ownerId);
    const document = record.document ?? (await findUploadedDocument(record)) ?? (await sendAndVerify(record));
    // The next run would make a second document of it, if this one ended now.
    changePendingUpload(id, (file) => ({ ...file, record: { ...file.record, document } }));
    assertCurrentUser(ownerId);
    beforeReplay?.();
    await replayEdits(findPendingUpload(id)?.edits, document, ownerId);
    await removePendingUpload(record);
    assertCurrentUser(ownerId);
    ToastService.success({ renderContent: () => SavedNotice(record) });
    return document;
  } catch (error) {
    const { message: text } = error as Error;
    // Some refusals bring no words.
    const message = !text || text === ERROR_CODE.UNPROCESSABLE_ERROR ? UPLOAD_FAILED_TEXT : text;
    onFailure?.(message);
    if (error instanceof UnacceptableFile) {
      await removePendingUpload(record);
      if (isCurrentUser(ownerId)) ToastService.error({ msg: message });
      throw error;
    }
    const isSilent = error instanceof UserChangedError || !isCurrentUser(ownerId) || isConnectionFailure(error);
    if (!isSilent) showUploadPostponed(id, message);
    return undefined;
  }
}

/** One such upload at a time, in all tabs together. */
async function withUploadLock<Result>(work: () => Promise<Result>) {
  const release = await acquireLock('tavix-background-upload');
  try {
    return await work();
  } finally {
    release();
  }
}

/** Held by the viewer in which the file is open. Only that one uploads it: more may be drawn there. */
const fileLock = (id: string) => `tavix-device-file-${id}`;

/** Keeps the file at once, with what was drawn in it, and uploads it when it has its turn. */
export async function startUpload(
  record: BackgroundUploadRecord,
  edits: DeviceEdits,
  untilClosed: Promise<void>,
  options: Options,
) {
  const { id } = record;
  if (edits.fileId !== id) {
    const release = await acquireLock(fileLock(id));
    void untilClosed.then(release);
    addPendingUpload({ record, edits: edits.all() });
    edits.fileId = id;
  }
  return withUploadLock(() => upload(id, options));
}

const resumedIds = new Set<string>();

async function resumeUpload({ id }: BackgroundUploadRecord) {
  if (resumedIds.has(id)) return;
  resumedIds.add(id);
  const release = await acquireLock(fileLock(id));
  try {
    await withUploadLock(() => upload(id));
  } catch {
    // The user has been told.
  } finally {
    release();
    resumedIds.delete(id);
  }
}

/**
 * Uploads what earlier app sessions, or a lost connection, have left of the current user. A file that is open, here or in
 * another tab, follows once it is closed.
 */
export const resumeUploads = () =>
  Promise.all(
    readPendingUploads()
      .filter(({ record }) => isCurrentUser(record.ownerId))
      .map(({ record }) => resumeUpload(record)),
  );
