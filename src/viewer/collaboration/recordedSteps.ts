import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { DocService } from '@/state/document/documentEnums';
import { type PageChange, readPageSteps, StoredFile } from '@/xfdf/pageSteps';
import { openedDocument, type ViewerSession } from '../ViewerSession';

const readList = (text?: string | null): PageChange[] => {
  try {
    return [JSON.parse(text || '[]')].flat();
  } catch {
    return [];
  }
};

const comparable = (change: PageChange) => JSON.stringify(readPageSteps(JSON.stringify(change)));

/**
 * Somebody has stored the document's pages as they are here, with a service that doesn't count page changes. The size of
 * that file tells it from later ones.
 */
export function recordStoredFile(session: ViewerSession) {
  session.pages.changes.push({ type: StoredFile.SAME_CONTENT });
  session.pages.storedFileSize = queryGetDocumentDetail(openedDocument()._id ?? '').then(
    ({ data }) => data?.document.size,
    () => undefined,
  );
}

/**
 * The page steps that the document's record lists and that aren't done here. Undefined when the pages here can't be
 * brought up to date by steps. For services that don't count page changes: they may tell one twice, and tell none again
 * after a lost connection.
 */
export async function fetchMissedSteps(session: ViewerSession): Promise<PageChange[] | undefined> {
  const { _id: documentId = '', manipulationStep, service, size } = openedDocument();
  const knownSize = session.pages.storedFileSize ? await session.pages.storedFileSize : size;
  const start = Date.now();
  const { data } = await queryGetDocumentDetail(documentId);
  if (!data) throw new Error('No record');
  session.pages.recordReadAt = { start, end: Date.now() };
  const lastStored = session.pages.changes.findLastIndex(({ type }) => type === StoredFile.SAME_CONTENT);
  const isFileOfOpening = lastStored < 0;
  // Another file holds steps that nobody lists any more.
  if (service === DocService.LOCAL && data.document.size !== knownSize) return undefined;
  const done = [...(isFileOfOpening ? readList(manipulationStep) : []), ...session.pages.changes.slice(lastStored + 1)];
  const listed = readList(data.document.manipulationStep);
  // The last ones done here may still be on their way to the service.
  const isSame = listed.slice(0, done.length).every((step, index) => comparable(step) === comparable(done[index]));
  return isSame ? listed.slice(done.length) : undefined;
}
