import { firstPage } from '@/documents/documentListRequest';
import { getDocumentsApi } from '@/documents/documentsApi';
import { getOrganizationApi } from '@/organizations/organizationApi';
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import { acquireLock } from '@/platform/basics/lock';
import { fileStore } from '@/platform/files/fileStore';
import { haveSameContent } from '@/platform/files/haveSameContent';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { isConnectionFailure } from '@/services/errors/handleError';
import { assertCurrentUser, isCurrentUser, runAsUser, UserChangedError } from '@/services/requests/currentUser';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import type { DocumentData } from '@/state/records';
import { Text } from '@/ui/components/Text';
import { readUploadDestination, zuravaName } from '@/upload/uploadDestination';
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

type UploadedDocument = Partial<DocumentData>;

/** Finds the user's documents with the name and size of a file. Their content may differ, as with forms and scans. */
async function findSimilarDocuments({ name, size, orgId }: BackgroundUploadRecord) {
  const { getDocuments } = await getDocumentsApi({ ...firstPage, orgId, tab: DocumentFilterTypes.MyDocument });
  return getDocuments.documents.filter((document) => document.name === name && document.size === size);
}

/** Finds the document if an earlier upload succeeded but its response was lost. */
async function findUploadedDocument(
  record: BackgroundUploadRecord,
  earlierIds: string[],
): Promise<UploadedDocument | undefined> {
  for (const document of await findSimilarDocuments(record)) {
    const isNew = !earlierIds.includes(document._id);
    if (isNew && document.signedUrl && (await haveSameContent(record.uri, document.signedUrl))) return document;
  }
  return undefined;
}

function toError(message: string, kind: FailureKind) {
  if (kind === 'forGood') return new UnacceptableFile(message);
  if (kind === 'signedOut') return new UserChangedError();
  return kind === 'unanswered' ? new ConnectionFailure() : new Error(message);
}

let interrupt = () => {};

/** Pauses the running upload when the user signs out, so that the next user's files can be uploaded. */
export const interruptUpload = () => interrupt();

function send(record: BackgroundUploadRecord) {
  return new Promise<UploadedDocument>((resolve, reject) => {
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

/** Uploads the file, unless an earlier attempt has succeeded. */
async function sendOnce(record: BackgroundUploadRecord) {
  const { id, ownerId } = record;
  // The system or the user may have deleted the app's files.
  if (!(await fileStore.exists(record.uri))) throw new UnacceptableFile(UPLOAD_FAILED_TEXT);
  const arrived = record.earlierIds && (await findUploadedDocument(record, record.earlierIds));
  if (arrived) return arrived;
  // Remember them. The user may hand over the same file again, and must not continue in the first, shared document.
  const earlierIds = record.earlierIds ?? (await findSimilarDocuments(record)).map(({ _id }) => _id);
  changePendingUpload(id, (file) => ({ ...file, record: { ...file.record, earlierIds } }));
  return send(record).catch(async (failure: Error) => {
    // Check at once whether the file has arrived, so that the user doesn't find the document without its edits.
    const look = () => findUploadedDocument(record, earlierIds);
    const found = isConnectionFailure(failure) && (await runAsUser(ownerId, look).catch(() => undefined));
    if (!found) throw failure;
    return found;
  });
}

async function isMember(orgId: string) {
  const { data } = await getOrganizationApi();
  return !data?.orgsOfUser || data.orgsOfUser.some(({ organization }) => organization?._id === orgId);
}

/** If the owner has left the Zurava since opening the file, uploads it to the workspace that they use now. */
async function sendElsewhere(record: BackgroundUploadRecord, failure: Error) {
  const { id, orgId, ownerId } = record;
  const isRejected = !isConnectionFailure(failure) && isCurrentUser(ownerId);
  if (!isRejected || !orgId || (await isMember(orgId))) throw failure;
  const { orgId: presentId, userInfo } = readUploadDestination();
  // The app is about to leave the Zurava.
  if (presentId === orgId) throw new Error(UPLOAD_FAILED_TEXT);
  const change = { orgId: presentId, userInfo, earlierIds: undefined };
  changePendingUpload(id, (file) => ({ ...file, record: { ...file.record, ...change } }));
  return sendOnce({ ...record, ...change });
}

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

/** Uploads are retried whenever the document list opens. Each file's failure is shown once per app session. */
const notifiedIds = new Set<string>();

function showUploadPostponed(id: string, message: string) {
  if (notifiedIds.has(id)) return;
  notifiedIds.add(id);
  const reason = message.replace(/\.$/, '');
  ToastService.error({ msg: `${reason}. The file is kept on this device and will be uploaded later.` });
}

interface Options {
  /** Called when the file is stored on the device. From then on, it is uploaded even if the app ends. */
  onStored?: () => void;
  /** Called when the file has been uploaded. Must block editing, since later edits would be lost. */
  beforeReplay?: () => void;
  onFailure?: (message: string) => void;
}

/**
 * Resolves to the new document, or to undefined if the upload is postponed. Throws if the file can't be uploaded at
 * all; the user has been notified by then.
 */
async function upload(id: string, { beforeReplay, onFailure }: Options = {}) {
  const record = findPendingUpload(id)?.record;
  // Another tab has already uploaded the file.
  if (!record) return undefined;
  const { ownerId } = record;
  try {
    assertCurrentUser(ownerId);
    const document =
      record.document ?? (await sendOnce(record).catch((failure: Error) => sendElsewhere(record, failure)));
    // Remember the document. If the app ended now, the next start would otherwise upload the file again.
    changePendingUpload(id, (file) => ({ ...file, record: { ...file.record, document } }));
    assertCurrentUser(ownerId);
    beforeReplay?.();
    const { edits, record: saved } = findPendingUpload(id) ?? { record };
    await replayEdits(edits, document, ownerId);
    await removePendingUpload(record);
    assertCurrentUser(ownerId);
    ToastService.success({ renderContent: () => SavedNotice(saved) });
    return document;
  } catch (error) {
    const { message: text } = error as Error;
    // Some errors have no message.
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

/** Runs one upload at a time, across all tabs. */
async function withUploadLock<Result>(work: () => Promise<Result>) {
  const release = await acquireLock('tavix-background-upload');
  try {
    return await work();
  } finally {
    release();
  }
}

/** Held by the viewer that has the file open. Only that viewer uploads it, because the user may still be editing. */
const fileLock = (id: string) => `tavix-device-file-${id}`;

/** Stores the file with its edits on the device, and uploads it as soon as no other upload is running. */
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
    options.onStored?.();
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
    // The user has already been notified.
  } finally {
    release();
    resumedIds.delete(id);
  }
}

/**
 * Resumes the current user's pending uploads. A file that is open, in this or another tab, is uploaded once it is
 * closed.
 */
export const resumeUploads = () =>
  Promise.all(
    readPendingUploads()
      .filter(({ record }) => isCurrentUser(record.ownerId))
      .map(({ record }) => resumeUpload(record)),
  );
