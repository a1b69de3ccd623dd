import { useEffect } from 'react';
import { SUB_UPDATE_DOCUMENT_LIST } from '@/documents/documentGraphql';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { getIsDocumentUploadingState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { changeTabLists } from './documentListEvents';
import { uploadGroups } from './uploadGroups';

/** Updates the document tabs when documents are added, starred or shared. */
export function useUpdateDocumentSubscription() {
  const userId = useAppSelector(getCurrentUserId);
  const isUploading = useAppSelector(getIsDocumentUploadingState);

  useLiveSubscription<'updateDocumentList'>({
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

  // Discard queued uploads when the user changes, so that they don't appear in the next user's lists.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only runs when the user changes
  useEffect(() => uploadGroups.discard, [userId]);
}
