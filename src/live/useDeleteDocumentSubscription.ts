/*
 * Listens for documents that were deleted or are no longer shared with the user, and takes them
 * out of the state. An event passes through removeDocuments: waiting uploads are flushed, the
 * lists are updated, and then either the open folder or the screens about the documents follow.
 * The handler uses the store directly, so it also works without the hook.
 */
import { SUB_DELETE_DOCUMENT } from '@/documents/documentGraphql';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { dispatch, getState } from '@/services/storeAccess';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { DocType, DocumentListAction } from '@/state/document/documentEnums';
import { isOpenInViewer } from '@/state/document/documentSelectors';
import { removeDocumentsFromList } from '@/state/document/documentSlice';
import { removeDocsList, removeDocumentsFormTeamDocsFolder, updateFolderDoc } from '@/state/folder/folderSlice';
import { NavigationService, type ScreenKey } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { SHARE_SCREENS } from '@/state/navigation/shareScreens';
import { useAppSelector } from '@/state/storeHooks';
import { uploadGroups } from './uploadGroups';

/**
 * Also decides which events count: a type without an entry here is ignored.
 */
const listOfRemoval: Partial<Record<string, DocType>> = {
  [DocumentListAction.REMOVE_ORIGIN_DOCUMENT]: DocType.MyDocs,
  [DocumentListAction.REMOVE_ORGANIZATION_DOCUMENT]: DocType.ZuravaDocs,
  [DocumentListAction.REMOVE_SHARE_DOCUMENT]: DocType.SharedDocs,
  [DocumentListAction.REMOVE_DOCUMENT_TEAMS]: DocType.TeamDocs,
};

/**
 * Screens about a single document, which is their parameter. They close when the user loses access to it. The request
 * for access stays open: the user may already have reached it when this event arrives.
 */
const SCREENS_OF_DOCUMENT: string[] = [...SHARE_SCREENS, RouteName.DOCUMENT_INFO, RouteName.RENAME_DOCUMENT];

function closeScreensOf(ids: string[]) {
  // Without a navigation state there is nothing to close.
  for (const { key, name, params } of NavigationService.getRouteStack()?.routes ?? []) {
    const { documentId = '' } = (params as { documentId?: string } | undefined) ?? {};
    // The key identifies one entry of the stack, while the same screen name can occur several
    // times with different documents.
    if (SCREENS_OF_DOCUMENT.includes(name) && ids.includes(documentId)) NavigationService.goBack(key as ScreenKey);
  }
}

function removeFromFolder(type: string, ids: string[]) {
  // Documents of a team in a folder have their own action. Otherwise one id goes to
  // updateFolderDoc, and two or more go to removeDocsList.
  if (type === DocumentListAction.REMOVE_DOCUMENT_TEAMS) {
    dispatch(removeDocumentsFormTeamDocsFolder(ids));
  } else if (ids.length === 1) {
    dispatch(updateFolderDoc({ type: 'delete', documentId: ids[0] }));
  } else {
    dispatch(removeDocsList(ids));
  }
}

export function removeDocuments({
  deleteOriginalDocument: { statusCode, type, documentList },
}: Pick<LiveUpdates, 'deleteOriginalDocument'>) {
  const docType = listOfRemoval[type];
  if (statusCode !== 200 || !docType) {
    return;
  }
  const ids = documentList.map(({ documentId }) => documentId);
  // Must come before the removal. A document that still waits for its group is in no list yet, so
  // removing it would have no effect and the next flush would add it again.
  uploadGroups.flushBefore(ids);
  // Starred and the search results also contain documents in folders.
  dispatch(removeDocumentsFromList({ documentIds: ids, docType }));
  // The first document stands for the whole event. In a folder the work ends here, so no dialog
  // opens and no screen closes.
  if (documentList[0]?.documentFolder) {
    removeFromFolder(type, ids);
    return;
  }
  const screen = NavigationService.getCurrentRouteName();
  const isInFront = screen === RouteName.VIEWER || screen === RouteName.DOCUMENT_LOADING;
  // The dialog only makes sense if the viewer, or the screen that loads it, is in front and shows
  // one of the removed documents.
  if (isInFront && ids.some((id) => isOpenInViewer(getState(), id))) ModalReloadViewerService.open();
  // Runs after the check above, which needs the screen that was in front when the event arrived.
  if (type === DocumentListAction.REMOVE_SHARE_DOCUMENT) closeScreensOf(ids);
}

/** Removes documents from the lists that were deleted or are no longer shared with the user. */
export function useDeleteDocumentSubscription() {
  useLiveSubscription({
    operation: SUB_DELETE_DOCUMENT,
    keyId: useAppSelector(getCurrentUserId),
    // The same id serves as the key of the subscription and as its variable.
    toVariables: (clientId) => ({ clientId }),
    onData: removeDocuments,
  });
}
