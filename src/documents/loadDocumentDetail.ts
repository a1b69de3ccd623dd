import { dispatchAndWait } from '@/services/storeAccess';
import { getDocumentDetail } from '@/state/document/documentSlice';
import type { DocumentData } from '@/state/records';

/**
 * Loads a document and makes it the open one. Rejects without a reason, because the error has already been shown or
 * `onClosed` called.
 */
export const loadDocumentDetail = (documentId: string, onClosed: () => void, signal: AbortSignal) =>
  dispatchAndWait<DocumentData>((resolve, reject) =>
    getDocumentDetail({
      documentId,
      withoutAnnotations: true,
      callBackPermissionSuccess: resolve,
      callBackPermissionFail: onClosed,
      callBackFailure: reject,
      signal,
    }),
  );
