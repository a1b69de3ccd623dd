/*
 * Hands document list events of the signed-in user to `changeOpenFolder`. The operation is the
 * same one that useUpdateDocumentSubscription listens to for the tabs, so a single event can
 * change both the tabs and the folder.
 */
import { SUB_UPDATE_DOCUMENT_LIST } from '@/documents/documentGraphql';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { changeOpenFolder } from './documentListEvents';

/** Updates the open folder when documents are added or starred. */
export function useUpdateFolderDocsSubscription() {
  useLiveSubscription<'updateDocumentList'>({
    operation: SUB_UPDATE_DOCUMENT_LIST,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: ({ updateDocumentList }) => changeOpenFolder(updateDocumentList),
  });
}
