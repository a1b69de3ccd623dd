import { dispatchAndWait } from '@/services/storeAccess';
import { getDocumentDetail } from '@/state/document/documentSlice';
import type { DocumentData } from '@/state/records';

/** Makes it the open document. Fails without a reason: the user has been told, but for one that is closed to them. */
export const loadDocumentDetail = (documentId: string, onClosed: () => void) =>
  dispatchAndWait<DocumentData>((resolve, reject) =>
    getDocumentDetail({
      documentId,
      withoutAnnotations: true,
      callBackPermissionSuccess: resolve,
      callBackPermissionFail: onClosed,
      callBackFailure: reject,
    }),
  );
