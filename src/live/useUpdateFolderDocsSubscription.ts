import { SUB_UPDATE_DOCUMENT_LIST } from '@/documents/documentOperations';
import { useLiveSubscription } from '@/services/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { changeOpenFolder, type DocumentListEvent } from './documentListEvents';

/** Keeps the documents of the open folder in step with additions and stars. */
export function useUpdateFolderDocsSubscription() {
  useLiveSubscription<{ updateDocumentList: DocumentListEvent }>({
    operation: SUB_UPDATE_DOCUMENT_LIST,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: ({ updateDocumentList }) => changeOpenFolder(updateDocumentList),
  });
}
