import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { DocService } from '@/state/document/documentEnums';
import { type PageChange, readPageSteps, StoredFile } from '@/xfdf/pageSteps';
import type { SharedPages } from '../session/SharedPages';

const readList = (text?: string | null): PageChange[] => {
  try {
    return [JSON.parse(text || '[]')].flat();
  } catch {
    return [];
  }
};

const comparable = (change: PageChange) => JSON.stringify(readPageSteps(JSON.stringify(change)));

/**
 * Called after this or another client has stored the document with its current pages, on a server that doesn't count
 * page changes. The size distinguishes that file from later ones.
 */
export function recordStoredFile(pages: SharedPages) {
  pages.changes.push({ type: StoredFile.SAME_CONTENT });
  pages.storedFileSize = queryGetDocumentDetail(pages.viewer.documentId).then(
    ({ data }) => data?.document.size,
    () => undefined,
  );
}

/**
 * Returns the page steps in the document's record that aren't applied here yet, or undefined if steps can't bring the
 * pages up to date. For servers that don't count page changes: they may send a step twice, and don't resend any after a
 * reconnect.
 */
export async function fetchMissedSteps(pages: SharedPages): Promise<PageChange[] | undefined> {
  const { _id: documentId = '', manipulationStep, service, size } = pages.viewer.document;
  const knownSize = pages.storedFileSize ? await pages.storedFileSize : size;
  const start = performance.now();
  const { data } = await queryGetDocumentDetail(documentId);
  if (!data) throw new Error('No record');
  pages.recordReadAt = { start, end: performance.now() };
  const lastStored = pages.changes.findLastIndex(({ type }) => type === StoredFile.SAME_CONTENT);
  const isFileOfOpening = lastStored < 0;
  // The steps applied to a new file are no longer listed.
  if (service === DocService.LOCAL && data.document.size !== knownSize) return undefined;
  const done = [...(isFileOfOpening ? readList(manipulationStep) : []), ...pages.changes.slice(lastStored + 1)];
  const listed = readList(data.document.manipulationStep);
  // The server may not have received the latest local steps yet.
  const isSame = listed.slice(0, done.length).every((step, index) => comparable(step) === comparable(done[index]));
  return isSame ? listed.slice(done.length) : undefined;
}
