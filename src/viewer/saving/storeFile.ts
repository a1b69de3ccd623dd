import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { discardFile } from '@/platform/discardFile';
import { haveSameContent } from '@/platform/haveSameContent';
import { randomId } from '@/platform/randomId';
import { extractError } from '@/services/extractError';
import { ThumbnailGenerator } from '@/services/nativeModules';
import { isResponseLost } from '@/services/requests/runMutation';
import { socket } from '@/services/socketClient';
import { type StoredPages, syncFileToS3V2, uploadDocumentWithThumbnailToS3 } from '@/upload/storageUpload';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { applyMissedPageChanges, PAGES_CHANGED } from '../collaboration/pageChanges';
import { openedDocument, type PageChangeOutcome, type ViewerSession } from '../ViewerSession';

/** The document as it was when the file was written: by the time it is stored, another may be open. */
export function documentToStore({ password }: ViewerSession) {
  const { _id: documentId = '', remoteId = '', thumbnail } = openedDocument();
  return { documentId, remoteId, thumbnail: thumbnail ?? '', password: password.get() ?? '' };
}

type DocumentToStore = ReturnType<typeof documentToStore>;

/** Makes an edited file the document's content. */
async function saveDocFileToS3(path: string, document: DocumentToStore, pages: StoredPages) {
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
    await syncFileToS3V2({ documentId, encodedUploadData, ...pages });
  } finally {
    await discardFile(uri);
  }
}

/** A network may send a request twice: whatever the last answer says, the file may have been taken by then. */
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
  /** What the file is to the pages. */
  pageChange: StoredPages['pageChange'];
  /** How often it is sent when no answer comes. The service takes it once. */
  maxAttempts?: number;
  /** After a change of the pages by others: the file as it is then. */
  writeAgain?: () => Promise<WrittenFile>;
}

/**
 * Stores a file, which is used up. With a service that counts page changes it is done when that tells it to everybody:
 * only then does one's next step know the right number.
 */
export async function storeFile(
  session: ViewerSession,
  written: WrittenFile,
  { document, pageChange, maxAttempts = 1, writeAgain }: StoreOptions,
): Promise<PageChangeOutcome> {
  const changeId = randomId();
  let isUnsure = false;
  const confirmation = new Promise<PageChangeOutcome>((resolve) =>
    session.pendingPageChanges.set(changeId, (outcome) => (outcome === 'done' || isUnsure) && resolve(outcome)),
  );
  /** No answer is neither yes nor no: the room knows, as soon as there is a connection. */
  const awaitConfirmation = () => {
    isUnsure = true;
    if (socket.connected()) void applyMissedPageChanges(session, document.documentId);
    return Promise.race([confirmation, session.hasEnded.then((): PageChangeOutcome => 'lost')]);
  };
  const send = async ({ path, pageRevision }: WrittenFile): Promise<PageChangeOutcome> => {
    const isCounted = pageRevision !== undefined;
    try {
      await saveDocFileToS3(path, document, isCounted ? { pageRevision, changeId, pageChange } : {});
    } catch (error) {
      if (extractError(error).code === PAGES_CHANGED) return 'conflict';
      // A service that counts the changes of pages tells of the file itself.
      if (!isCounted && (await isStored(path, document))) return 'done';
      if (isResponseLost(error)) return 'lost';
      throw error;
    }
    if (isCounted) await Promise.race([confirmation, session.hasEnded]);
    return 'done';
  };
  let file = written;
  try {
    for (let unanswered = 0; ; ) {
      const outcome = await Promise.race([confirmation, send(file)]).catch((error): PageChangeOutcome => {
        if (unanswered === 0) throw error;
        return 'lost';
      });
      if (outcome === 'conflict' && writeAgain) {
        await discardFile(file.path);
        file = await writeAgain();
      } else if (outcome === 'lost' && unanswered + 1 < maxAttempts) unanswered += 1;
      else return outcome === 'lost' && file.pageRevision !== undefined ? await awaitConfirmation() : outcome;
    }
  } finally {
    session.pendingPageChanges.delete(changeId);
    await discardFile(file.path);
  }
}
