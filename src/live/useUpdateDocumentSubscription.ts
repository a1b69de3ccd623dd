import { useEffect } from 'react';
import { SUB_UPDATE_DOCUMENT_LIST } from '@/documents/documentOperations';
import { useLiveSubscription } from '@/services/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { getIsDocumentUploadingState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { changeTabLists, type DocumentListEvent } from './documentListEvents';
import { uploadGroups } from './uploadGroups';

/** Keeps the document tabs in step with additions, stars and shares. */
export function useUpdateDocumentSubscription() {
  const userId = useAppSelector(getCurrentUserId);
  const isUploading = useAppSelector(getIsDocumentUploadingState);

  useLiveSubscription<{ updateDocumentList: DocumentListEvent }>({
    operation: SUB_UPDATE_DOCUMENT_LIST,
    keyId: userId,
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: ({ updateDocumentList }) => changeTabLists(updateDocumentList),
  });

  useEffect(() => {
    if (!isUploading) {
      uploadGroups.flush();
    }
  }, [isUploading]);

  // What one person uploaded must not reach the next one's lists.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the change of user is the occasion
  useEffect(() => uploadGroups.discard, [userId]);
}
