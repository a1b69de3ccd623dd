import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { haveSameContent } from '@/platform/files/haveSameContent';
import { extractError } from '@/services/errors/extractError';
import { ThumbnailGenerator } from '@/services/nativeModules';
import { delay } from '@/services/requestHelpers';
import { currentUserId, UserChangedError } from '@/services/requests/currentUser';
import { isResponseLost } from '@/services/requests/runMutation';
import { type StoredPages, syncFileToS3V2, uploadDocumentWithThumbnailToS3 } from '@/upload/storageUpload';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { applyMissedPageChanges, applyPageChange, PAGES_CHANGED } from '../collaboration/pageChanges';
import { recordStoredFile } from '../collaboration/recordedSteps';
import type { OpenViewer } from '../session/OpenViewer';
import type { PageChangeOutcome, SharedPages } from '../session/SharedPages';

export function documentToStore({ document, password }: OpenViewer) {
  const { _id: documentId = '', remoteId = '', thumbnail } = document;
  return { documentId, remoteId, thumbnail: thumbnail ?? '', password: password.get() ?? '' };
}

type DocumentToStore = ReturnType<typeof documentToStore>;

/** Replaces the document's file on the server, unless another user stores new content during the upload. */
async function saveDocFileToS3(path: string, document: DocumentToStore, stored: StoredPages, pages: SharedPages) {
  const { documentId, password, remoteId, thumbnail } = document;
  const { uri } = await ThumbnailGenerator.generate(path, password, 'application/pdf');
  try {
    const { encodedUploadData } = await uploadDocumentWithThumbnailToS3({
      thumbnailPath: uri,
      thumbnailRemoteId: thumbnail,
      documentPath: path,
      documentMimeType: 'application/pdf',
      remoteId,
    });
    if (!encodedUploadData) throw new Error('Upload document with thumbnail to s3 return empty encoded upload data');
    if (pages.isOutdated) throw Object.assign(new Error('This file has old content'), { code: PAGES_CHANGED });
    await syncFileToS3V2({ documentId, encodedUploadData, ...stored });
  } finally {
    await discardFile(uri);
  }
}

/**
 * Compares the file with the stored one. After a lost response, a retry may fail although the first request succeeded.
 */
async function isStored(path: string, { documentId }: DocumentToStore) {
  try {
    const { data } = await queryGetDocumentDetail(documentId);
    return Boolean(data?.document.signedUrl) && (await haveSameContent(path, String(data?.document.signedUrl)));
  } catch {
    return false;
  }
}

export interface WrittenFile extends AtPageRevision {
  path: string;
}

interface StoreOptions {
  document: DocumentToStore;
  /** How the file changes the pages. */
  pageChange: NonNullable<StoredPages['pageChange']>;
  /** Number of attempts if there is no response. The server ignores duplicates. */
  maxAttempts?: number;
  /** Called if another user changed or stored the pages first. Resolves to a file with the current pages. */
  writeAgain?: (rejected: WrittenFile) => Promise<WrittenFile>;
}

const RETRY_DELAY_MS = 1000;

/**
 * Stores a file and deletes the local copy. If the server counts page changes, this is a new page revision. It is
 * applied on the response or the room's event, whichever comes first, so that the user's next step refers to it.
 */
export async function storeFile(
  pages: SharedPages,
  written: WrittenFile,
  { document, pageChange, maxAttempts = 1, writeAgain }: StoreOptions,
): Promise<PageChangeOutcome> {
  const changeId = randomId();
  let isUnsure = false;
  let confirmed: PageChangeOutcome | undefined;
  const confirmation = new Promise<PageChangeOutcome>((resolve) =>
    pages.pendingChanges.set(changeId, (outcome) => {
      if (outcome !== 'done' && !isUnsure) return;
      confirmed ??= outcome;
      resolve(confirmed);
    }),
  );
  const applyStored = async ({ pageRevision }: WrittenFile): Promise<PageChangeOutcome> => {
    if (pageRevision !== undefined) {
      const change = typeof pageChange === 'string' ? { type: pageChange } : pageChange;
      const counted = { ...change, changeId, pageRevision: pageRevision + 1 };
      await pages.runExclusive(() => applyPageChange(pages, counted));
    } else recordStoredFile(pages);
    return 'done';
  };
  /** Without a response, looks for the change in the room's page changes, then compares the stored file. */
  const findOutcome = async (file: WrittenFile) => {
    isUnsure = true;
    if (pages.viewer.current) await applyMissedPageChanges(pages);
    return confirmed ?? ((await isStored(file.path, document)) ? applyStored(file) : 'lost');
  };
  const { isCollaboratorSyncing, viewer } = pages;
  let isCrossed = false;
  const stopWatching = isCollaboratorSyncing.watch(() => {
    isCrossed ||= isCollaboratorSyncing.get();
  });
  /** Servers that don't count page changes accept any file, so another user's old content could replace this file. */
  const mustRepeat = () => written.pageRevision === undefined && !!writeAgain && !!viewer.current && isCrossed;
  const ownerId = currentUserId();
  const send = async (file: WrittenFile): Promise<PageChangeOutcome> => {
    const { path, pageRevision } = file;
    // The upload would run as the user who is signed in now.
    if (currentUserId() !== ownerId) throw new UserChangedError();
    const isCounted = pageRevision !== undefined;
    isCrossed = isCollaboratorSyncing.get();
    if (mustRepeat()) return 'conflict';
    try {
      await saveDocFileToS3(path, document, isCounted ? { pageRevision, changeId, pageChange } : {}, pages);
    } catch (error) {
      if (extractError(error).code === PAGES_CHANGED) return 'conflict';
      if (!isCounted && (await isStored(path, document))) return applyStored(file);
      if (isResponseLost(error)) return 'lost';
      throw error;
    }
    return mustRepeat() ? 'conflict' : applyStored(file);
  };
  let file = written;
  try {
    for (let unanswered = 0; ; ) {
      const outcome = await Promise.race([confirmation, send(file)]).catch((error): PageChangeOutcome => {
        if (unanswered === 0) throw error;
        return 'lost';
      });
      if (outcome === 'conflict' && writeAgain) {
        const rejected = file;
        file = await writeAgain(rejected);
        if (file !== rejected) await discardFile(rejected.path);
      } else if (outcome === 'lost' && unanswered + 1 < maxAttempts) {
        unanswered += 1;
        await delay(RETRY_DELAY_MS);
      } else return outcome === 'lost' && file.pageRevision !== undefined ? await findOutcome(file) : outcome;
    }
  } finally {
    stopWatching();
    pages.pendingChanges.delete(changeId);
    await discardFile(file.path);
  }
}
