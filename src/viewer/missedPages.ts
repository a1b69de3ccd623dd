import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { waitingSteps } from '@/xfdf/pageSteps';
import { endOutage, isUnconfirmed } from './changeDelivery';
import { offerUpdatedFile, takeStepOfOther } from './collaboration';
import type { ManipulationChangedPayload } from './pageSteps';
import { openedDocument, type ViewerSession } from './ViewerSession';

/**
 * What others did to the pages while nobody told it here. If somebody has stored the file meanwhile, it may hold steps
 * that can't be had singly any more.
 */
export async function takeMissedPageSteps(session: ViewerSession, documentId: string) {
  const { data } = await queryGetDocumentDetail(documentId);
  const { _id, manipulationStep, size } = openedDocument();
  if (!data?.document || _id !== documentId || session.isOutdated) return;
  const known = waitingSteps(manipulationStep);
  const stored = waitingSteps(data.document.manipulationStep);
  const isIn = (steps: typeof known, changeId?: string) => steps.some((step) => step.changeId === changeId);
  const isSameFile = size === undefined || size === data.document.size;
  if (!isSameFile || known.some(({ changeId }) => !isIn(stored, changeId) && !isUnconfirmed(changeId))) {
    offerUpdatedFile(session);
    return;
  }
  for (const step of stored) {
    if (!isIn(known, step.changeId)) {
      takeStepOfOther(session, { ...step, roomId: documentId } as ManipulationChangedPayload);
    }
  }
  endOutage();
}
