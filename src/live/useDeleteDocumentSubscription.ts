import { SUB_DELETE_DOCUMENT } from '@/documents/documentOperations';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { dispatch, getState } from '@/services/storeAccess';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { DocType, DocumentListAction } from '@/state/document/documentEnums';
import { removeDocumentsFromList } from '@/state/document/documentSlice';
import { removeDocsList, removeDocumentsFormTeamDocsFolder, updateFolderDoc } from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { uploadGroups } from './uploadGroups';

interface DeleteDocumentEvent {
  deleteOriginalDocument: {
    statusCode: number;
    type: string;
    documentList: { documentId: string; documentFolder?: string | null }[];
  };
}

const listOfRemoval: Partial<Record<string, DocType>> = {
  [DocumentListAction.REMOVE_ORIGIN_DOCUMENT]: DocType.MyDocs,
  [DocumentListAction.REMOVE_ORGANIZATION_DOCUMENT]: DocType.ZuravaDocs,
  [DocumentListAction.REMOVE_SHARE_DOCUMENT]: DocType.SharedDocs,
  [DocumentListAction.REMOVE_DOCUMENT_TEAMS]: DocType.TeamDocs,
};

/** Screens about a single document. They close when the user loses access to it. */
const SCREENS_OF_DOCUMENT: string[] = [
  RouteName.SHARE_DOCUMENT,
  RouteName.ADD_SHARE_USER,
  RouteName.DOCUMENT_INFO,
  RouteName.RENAME_DOCUMENT,
  RouteName.REQUEST_ACCESS_DOCUMENT,
];

function removeFromFolder(type: string, ids: string[]) {
  if (type === DocumentListAction.REMOVE_DOCUMENT_TEAMS) {
    dispatch(removeDocumentsFormTeamDocsFolder(ids));
  } else if (ids.length === 1) {
    dispatch(updateFolderDoc({ type: 'delete', documentId: ids[0] }));
  } else {
    dispatch(removeDocsList(ids));
  }
}

export function removeDocuments({ deleteOriginalDocument: { statusCode, type, documentList } }: DeleteDocumentEvent) {
  const docType = listOfRemoval[type];
  if (statusCode !== 200 || !docType) {
    return;
  }
  const ids = documentList.map(({ documentId }) => documentId);
  uploadGroups.flushBefore(ids);
  // Starred and the search results also contain documents in folders.
  dispatch(removeDocumentsFromList({ documentIds: ids, docType }));
  if (documentList[0]?.documentFolder) {
    removeFromFolder(type, ids);
    return;
  }
  const isOpenDocument = ids.includes(getState().document.documentDetail._id ?? '');
  const screen = NavigationService.getCurrentRouteName();
  if (isOpenDocument && (screen === RouteName.VIEWER || screen === RouteName.DOCUMENT_LOADING)) {
    ModalReloadViewerService.open();
  }
  const isShareEnded = type === DocumentListAction.REMOVE_SHARE_DOCUMENT;
  if (isOpenDocument && isShareEnded && SCREENS_OF_DOCUMENT.includes(screen)) {
    NavigationService.popToTop();
  }
}

/** Removes documents from the lists that were deleted or are no longer shared with the user. */
export function useDeleteDocumentSubscription() {
  useLiveSubscription<DeleteDocumentEvent>({
    operation: SUB_DELETE_DOCUMENT,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (clientId) => ({ clientId }),
    onData: removeDocuments,
  });
}
