/*
 * Carries a document's new name from a live event to the places in the store that show it.
 * `changeDocumentName` drops events of another type or with a status other than 200, then updates
 * the document detail, the folder and the lists in turn.
 */
import { SUB_UPDATE_DOCUMENT_INFO } from '@/documents/documentGraphql';
import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { dispatch } from '@/services/storeAccess';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { DocType, DocumentInfoAction } from '@/state/document/documentEnums';
import { updateDocsList, updateDocumentDetail } from '@/state/document/documentSlice';
import { updateFolderDoc } from '@/state/folder/folderSlice';
import { useAppSelector } from '@/state/storeHooks';
import { uploadGroups } from './uploadGroups';

const LISTS = [DocType.MyDocs, DocType.ZuravaDocs, DocType.TeamDocs, DocType.StarredDocs];

/** Renames the document in every list. `updateDocsList` also updates shared documents and search results. */
export function changeDocumentName({
  updateDocumentInfo: { statusCode, type, document },
}: Pick<LiveUpdates, 'updateDocumentInfo'>) {
  if (statusCode !== 200 || type !== DocumentInfoAction.RENAME) {
    return;
  }
  // Comes before the updates, so that an upload still queued for this document is in the lists
  // when they are renamed.
  uploadGroups.flushBefore([document._id]);
  // Only the name is passed here, while the folder and the lists get the event's document.
  dispatch(updateDocumentDetail({ _id: document._id, name: document.name }));
  dispatch(updateFolderDoc({ type: 'update', document }));
  for (const docType of LISTS) {
    dispatch(updateDocsList({ type: 'update', params: document, docType, behavior: 'update' }));
  }
}

export function useUpdateDocumentInfoSubscription() {
  useLiveSubscription({
    operation: SUB_UPDATE_DOCUMENT_INFO,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: changeDocumentName,
  });
}
