/*
 * Builds the folder reducer and declares the actions around it. The slice joins the list and
 * document changes with plain setters for the loading flags, and its actions change the state
 * directly. The creators made with `createAction` further down have no state change here: they
 * carry a request to the sagas, with callbacks for the outcome where a caller needs it.
 */
import { createAction } from '@reduxjs/toolkit';
import type { ReactNode } from 'react';
import { createPlainSlice } from '../createPlainSlice';
import type { DocumentFilterTypes, FetchType } from '../document/documentEnums';
import type { DocumentListRequest, DocumentStarChange, UploadFile } from '../document/documentSlice';
import type { FolderData } from '../records';
import { folderDocumentChanges } from './folderDocumentChanges';
import type { FolderType, SortStrategy } from './folderEnums';
import { folderListChanges } from './folderListChanges';
import { type FolderState, initialState } from './folderState';

/**
 * Both groups of changes are spread into one object, so their names must differ: a later function
 * would silently replace an earlier one of the same name.
 */
const folderSlice = createPlainSlice('folder', initialState, {
  ...folderListChanges,
  ...folderDocumentChanges,
  // The loading setters are independent of each other. Of the changes in this slice,
  // `setFoldersData` also lowers `loadingFolder`, and `resetFolderState` resets all the flags.
  setLoadingFolder: (state: FolderState, loadingFolder: boolean): FolderState => ({ ...state, loadingFolder }),
  setLoadingRefreshFolder: (state: FolderState, loadingRefreshFolder: boolean): FolderState => ({
    ...state,
    loadingRefreshFolder,
  }),
  // Accepts null as well, to return to the state before the documents are requested.
  setLoadingDocsFolder: (state: FolderState, loadingDocsFolder: boolean | null): FolderState => ({
    ...state,
    loadingDocsFolder,
  }),
  setLoadingRefreshDocsFolder: (state: FolderState, loadingRefreshDocsFolder: boolean): FolderState => ({
    ...state,
    loadingRefreshDocsFolder,
  }),
  setLoadingDocsFolderFetchMore: (state: FolderState, loadingDocsFolderFetchMore: boolean): FolderState => ({
    ...state,
    loadingDocsFolderFetchMore,
  }),
});

/**
 * A change added to one of the groups must also be named here before other modules can import its
 * action.
 */
export const {
  setFoldersData,
  addFolderToList,
  updateFoldersData,
  updateStarFolderLocal,
  restoreStarredFolder,
  resetFirstLoadingGetFolder,
  resetSearchFolders,
  resetFolderState,
  updateFilterFolder,
  updateFolderInfo,
  getDocumentsInFolderSuccess,
  updateFolderDoc,
  updateFolderDocStarLocal,
  removeDocsList,
  removeDocumentsFormTeamDocsFolder,
  renameDocumentFolderStart,
  resetSearchDocs,
  setLoadingFolder,
  setLoadingRefreshFolder,
  setLoadingDocsFolder,
  setLoadingRefreshDocsFolder,
  setLoadingDocsFolderFetchMore,
} = folderSlice.actions;

export const folderReducer = folderSlice.reducer;
/**
 * Passed on so that users of the slice can get the initial state without importing `folderState`.
 */
export { initialState };

// Triggers, handled by the folder sagas, which call the callbacks.

/** Sorts by exactly one of the two keys. */
export type FolderSortOptions = { createdAt: SortStrategy; name?: never } | { name: SortStrategy; createdAt?: never };

/** For a Zurava's folder, set `orgId` and `isNotify` (notify members). Without `isNotify`, it is the user's own. */
export const createFolder = createAction<{
  name: string;
  color: string;
  orgId?: string;
  isNotify?: boolean;
  teamId?: string;
}>('folder/createFolder');

export const editFolderInfo = createAction<{
  folderId: string;
  /** Only what has changed. Another user may have changed the rest since. */
  updateProperties: { name?: string; color?: string };
}>('folder/editFolderInfo');

/**
 * Carries the whole folder, not just its id, so the handler has its other fields at hand without
 * looking it up.
 */
export const deleteFolder = createAction<{
  folder: FolderData;
  isNotify?: boolean;
  currentDocType?: DocumentFilterTypes;
}>('folder/deleteFolder');

export const starFolder = createAction<{ folderId: string; isStarred: boolean }>('folder/starFolder');

/**
 * Shared by the personal and the organization request. Only the sort order and the target list are
 * required; the optional fields narrow or alter the request.
 */
export interface FolderListRequest {
  sortOptions: FolderSortOptions;
  /**
   * Names a list by its key in `FolderState`, such as `myFolders`.
   */
  folderType: FolderType;
  orgId?: string;
  teamId?: string;
  searchKey?: string;
  parentId?: string;
  fetchBehavior?: FetchType;
  /** True for the folder list of the destination picker. */
  isMoveType?: boolean;
  /** Only passes the response to the callback, without changing the state. */
  disableUpdateState?: boolean;
  /**
   * Receives the loaded folders. With `disableUpdateState` it is the only way to get at them.
   */
  callbackSuccess?: (folders: FolderData[]) => void;
}

export const getPersonalFolders = createAction<FolderListRequest>('folder/getPersonalFolders');

/**
 * Has the same payload type as `getPersonalFolders`, so the compiler won't notice if the two are
 * mixed up. Only the action type tells them apart.
 */
export const getOrganizationFolders = createAction<FolderListRequest>('folder/getOrganizationFolders');

export const getFolderDetail = createAction<{ folderId: string; callbackSuccess?: (folder: FolderData) => void }>(
  'folder/getFolderDetail',
);

/**
 * Picks its fields from the general document request, so a change to their types there applies
 * here too.
 */
export type FolderDocumentsRequest = Pick<DocumentListRequest, 'filter' | 'query' | 'folderId'>;

export const getDocumentsInFolder = createAction<{
  input: FolderDocumentsRequest;
  /**
   * Required here, unlike in `FolderListRequest`, because it decides whether
   * `getDocumentsInFolderSuccess` extends or replaces the stored documents.
   */
  fetchBehavior: FetchType;
  /** Doesn't show a loading indicator. */
  isQuiet?: boolean;
}>('folder/getDocumentsInFolder');

export const updateFolderDocsStar = createAction<DocumentStarChange>('folder/updateFolderDocsStar');

/**
 * The action type starts with `document/`, unlike the other triggers here, so code that matches
 * actions by the `folder/` prefix misses it.
 */
export const duplicateDocsInFolder = createAction<{
  params: { documentId: string; folderId: string; documentName: string; notifyUpload: boolean };
  file?: UploadFile;
  customComponentToastMessage?: ReactNode;
  /**
   * Callbacks are functions, which JSON can't hold, so an action that carries them can't be stored
   * as JSON and replayed later.
   */
  onFail?: (message: string) => void;
  closeAction?: () => void;
  onDestinationMissing?: () => void;
}>('document/duplicateDocsInFolder');
