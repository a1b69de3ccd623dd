import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { firstPage } from '@/documents/documentListRequest';
import { useDocumentList } from '@/documents/useDocumentList';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { FetchType } from '@/state/document/documentEnums';
import { getFolderDocsState, getFolderSelectedState, getFolderState } from '@/state/folder/folderSelectors';
import { getDocumentsInFolder, updateFolderInfo } from '@/state/folder/folderSlice';
import { getTab } from '@/state/home/homeSelectors';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';

/** Loads the folder when it opens, and again after a change of the user's role, which clears all lists. */
function useFirstPage(folderId: string, isUnset: boolean, isFocused: boolean) {
  const dispatch = useAppDispatch();
  const selected = useAppSelector(getFolderSelectedState);
  const folder = useRef(selected);
  const loadedId = useRef<string>(undefined);

  useEffect(() => {
    if (selected._id) folder.current = selected;
  }, [selected]);

  useEffect(() => {
    if (!isFocused || (!isUnset && loadedId.current === folderId)) return;
    if (folder.current._id === folderId) dispatch(updateFolderInfo(folder.current));
    dispatch(getDocumentsInFolder({ input: { ...firstPage, folderId }, fetchBehavior: FetchType.Fetch }));
    loadedId.current = folderId;
  }, [dispatch, folderId, isUnset, isFocused]);
}

/** Reloads if other users have removed all loaded documents: the server may have more. */
function useEmptiedFolder(folderId: string, hasFirstLoaded: boolean, isUnset: boolean) {
  const dispatch = useAppDispatch();
  const hadPage = useRef(false);
  useEffect(() => {
    const isEmptied = hadPage.current && !hasFirstLoaded && !isUnset;
    hadPage.current = hasFirstLoaded;
    if (!isEmptied) return;
    const input = { ...firstPage, folderId };
    // Shows no error: the folder itself may have been deleted.
    dispatch(getDocumentsInFolder({ input, fetchBehavior: FetchType.Fetch, isQuiet: true }));
  }, [dispatch, folderId, hasFirstLoaded, isUnset]);
}

/** Switches the document list back to the tab when the screen closes. */
function useLeaveFolder() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation();
  useEffect(() => navigation.addListener('beforeRemove', () => dispatch(updateFolderInfo({}))), [navigation, dispatch]);
}

/** Closes the folder when another workspace, team or tab is selected: it belongs to the previous one. */
function useCloseWithWorkspace() {
  const goBack = useGoBack();
  const orgId = useAppSelector(getOrgSelect)?.organization?._id;
  const teamId = useAppSelector(getTeamSelected)?._id;
  const workspace = [useAppSelector(getTab), orgId, teamId].join();
  const [own] = useState(workspace);
  useEffect(() => {
    if (workspace !== own) goBack();
  }, [workspace, own, goBack]);
}

export function useFolderDocuments(folderId: string) {
  const { documents, hasNextPage, hasFirstLoaded } = useAppSelector(getFolderDocsState);
  const { loadingDocsFolder, loadingRefreshDocsFolder, loadingDocsFolderFetchMore } = useAppSelector(getFolderState);
  const { onRefresh, handleFetchMore } = useDocumentList();
  const isFocused = useIsFocused();
  useFirstPage(folderId, loadingDocsFolder === null, isFocused);
  useEmptiedFolder(folderId, hasFirstLoaded, loadingDocsFolder === null);
  useLeaveFolder();
  useCloseWithWorkspace();
  return {
    documents,
    // A search inside the folder sets the same flag, but shows its own indicator.
    isLoading: loadingDocsFolder !== false && !hasFirstLoaded,
    hasFailed: !hasFirstLoaded,
    isRefreshing: loadingRefreshDocsFolder,
    isLoadingMore: loadingDocsFolderFetchMore,
    hasNextPage,
    refresh: () => onRefresh(),
    loadAgain: () => onRefresh(undefined, FetchType.Fetch),
    loadMore: () => {
      if (isFocused && hasNextPage) handleFetchMore();
    },
  };
}
