/*
 * Combines the reducers for document lists, open documents and sharing data into one slice, and
 * declares the actions that ask for work outside the reducer. Control takes two paths. An action
 * from `documentSlice.actions` runs a reducer that turns the current `DocumentState` into the next
 * one. A trigger made with `createAction` has no reducer here and only carries a request, in some
 * cases with callbacks for the outcome. Triggers without callbacks leave the caller to follow
 * progress and results in the state.
 */
import { createAction } from '@reduxjs/toolkit';
import type { ReactNode } from 'react';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { createPlainSlice } from '../createPlainSlice';
import type { DocumentData } from '../records';
import { type BookmarkUpdate, documentDetailChanges } from './documentDetailChanges';
import type {
  DeleteDocsType,
  DocType,
  DocumentFilterTypes,
  DocumentTypes,
  FetchType,
  LastModifiedFilterCondition,
  OwnedFilterCondition,
} from './documentEnums';
import { documentListChanges } from './documentListChanges';
import { type DocumentDetail, type DocumentState, initialState } from './documentState';
import type { BookmarkChange } from './pageBookmarks';

/**
 * Builds a reducer for one field: the name is bound when the slice is created, the value comes
 * with each action. The state is copied, not mutated, so nested lists keep their identity. Pass
 * only names of boolean fields, as the type parameter admits every key of the state.
 */
const setFlag =
  <Name extends keyof DocumentState>(name: Name) =>
  (state: DocumentState, value: boolean): DocumentState => ({ ...state, [name]: value });

/**
 * Later entries replace earlier ones of the same name, so a flag setter here would win over a
 * reducer from the two spread groups. `setLoadingList` writes only true or false, so it can't
 * bring back the undefined that marks a list as not yet requested.
 */
const documentSlice = createPlainSlice('document', initialState, {
  ...documentListChanges,
  ...documentDetailChanges,
  setLoadingList: setFlag('loadingList'),
  setLoadingRefreshList: setFlag('loadingRefreshList'),
  setLoadingListFetchMore: setFlag('loadingListFetchMore'),
  setLoadingSearch: setFlag('loadingSearch'),
  setLoadingRefreshSearch: setFlag('loadingRefreshSearch'),
  setLoadingSearchFetchMore: setFlag('loadingSearchFetchMore'),
  enableIsMultipleMode: setFlag('isMultipleMode'),
});

/**
 * The slice object itself stays private to this module. A reducer added to one of the spread
 * groups must therefore be listed here too before other modules can import its action.
 */
export const {
  setDocsList,
  updateDocsList,
  addDocsListAfterUpload,
  removeDocumentsFromList,
  moveToTopDocsList,
  resetFirstLoading,
  resetSearchDocument,
  addFirstDocumentToPersonalList,
  updateDocumentStarLocal,
  renameDocumentStart,
  updateDocumentThumbnail,
  setLoadingList,
  setLoadingRefreshList,
  setLoadingListFetchMore,
  setLoadingSearch,
  setLoadingRefreshSearch,
  setLoadingSearchFetchMore,
  enableIsMultipleMode,
  setDocumentDetail,
  updateDocumentDetail,
  showStoredDocument,
  resetDocumentDetail,
  clearDocumentDetail,
  updateViewerDocument,
  showViewerDocument,
  closeViewerDocument,
  setDocumentDetailImageSignedUrls,
  setDocumentEnableGoogleSync,
  setDocumentDetailAnnotations,
  updateDocumentStarInViewerLocal,
  setBookmarks,
  replaceBookmarks,
  changePagesOfDetail,
  setLoadingDocument,
  setIsOpenViewer,
  setShareesDocument,
  setPeopleInvitedList,
  setRequestAccessList,
  setFollowingPages,
  setLoadingShareesFetchMore,
  updateUserPermissionStart,
  setListUserFound,
  setLoadingFindShareUser,
  resetDocumentState,
} = documentSlice.actions;

export const documentReducer = documentSlice.reducer;
export { initialState };

// Triggers, handled by the document sagas, which call the callbacks.

/** A local file, in the shape that `FormData` needs. */
export interface UploadFile {
  /**
   * React Native reads the content from this URI when the form is sent, so the file must still
   * exist then.
   */
  uri: string;
  name: string;
  type: string;
}

export interface DocumentListRequest {
  filter: {
    lastModifiedFilterCondition: LastModifiedFilterCondition;
    ownedFilterCondition: OwnedFilterCondition;
  };
  /**
   * `cursor` continues after an earlier page, as kept in `DocsList.cursor`; a first page has none.
   * `searchKey` is required, so a request without search text still passes a string.
   */
  query: { minimumQuantity: number; searchKey: string; cursor?: string };
  tab?: DocumentFilterTypes;
  orgId?: string;
  /** Set to load a team's list. */
  teamId?: string;
  /** Set to load a folder's documents. The folder sagas handle that. */
  folderId?: string;
}

export interface DocumentStarChange {
  /** The user's ID, the same as `clientId`. */
  id: string;
  documentId: string;
  clientId: string;
  docType?: DocType;
  /**
   * The state to reach, not a toggle, so handling the same change twice gives the same result. In
   * `withStar` the corresponding parameter may be omitted, and then it toggles.
   */
  isStarred: boolean;
}

/** The copy that the service already has of a file in a cloud drive, and where it is. */
export interface StoredCloudFile {
  remoteId: string;
  organization?: { name: string; url: string };
  folder?: { _id: string; name: string };
}

export const fetchDocument = createAction<{
  input: DocumentListRequest;
  docType: DocType;
  fetchBehavior: FetchType;
  /** Doesn't show a loading indicator. */
  isQuiet?: boolean;
}>('document/fetchDocument');

export const updateDocumentStar = createAction<DocumentStarChange>('document/updateDocumentStar');

/**
 * Has the same payload as `updateDocumentStar` but its own type, so that handlers can tell them
 * apart. Viewers keep their documents in `viewerDocuments`, separate from the lists.
 */
export const updateDocumentStarInViewer = createAction<DocumentStarChange>('document/updateDocumentStarInViewer');

export const renameDocument = createAction<{
  documentId: string;
  /** Without extension, as is `oldName`. */
  newDocumentName: string;
  /**
   * Matters for the extension: `getRenamedFilename` turns "Report.docx" with the type
   * application/pdf into "Report.docx.pdf", but leaves it as it is when the type is empty.
   */
  mimeType?: string;
  oldName?: string;
  docType?: DocType;
  callBackSuccess?: () => void;
}>('document/renameDocument');

export const deleteDocumentList = createAction<{
  listDocIds: string[];
  clientId?: string;
  isNotify?: boolean;
  docType?: DocType;
  documentName?: string;
  orgName?: string;
  folderId?: string;
  /**
   * `orgName` is optional in the payload but a plain string here, so the handler must supply one
   * even if the caller gave none.
   */
  callbackSuccess?: (kind: DeleteDocsType, orgName: string, areSeveral: boolean) => void;
}>('document/deleteDocumentList');

/** Removes documents that others have shared with the user from the user's lists. */
export const deleteSharedDocument = createAction<{ documentIds: string[] }>('document/deleteSharedDocument');

export const duplicateDocument = createAction<{
  params: {
    documentId: string;
    newDocumentData: {
      destinationId?: string;
      destinationType: DocumentTypes;
      documentName: string;
      notifyUpload: boolean;
    };
  };
  file?: UploadFile;
  /**
   * Like the callbacks, a React node can't be serialized. Such actions can't be stored or replayed
   * as JSON, and Redux Toolkit's serializability check reports them where it is active.
   */
  customComponentToastMessage?: ReactNode;
  onFail?: (message: string) => void;
  closeAction?: () => void;
  onDestinationMissing?: () => void;
}>('document/duplicateDocument');

export const moveDocuments = createAction<{
  input: { documentIds: string[]; destinationId?: string; destinationType: DocumentTypes; isNotify?: boolean };
  file?: UploadFile;
  callBackSuccess?: () => void;
  callBackFailure?: () => void;
  onDestinationMissing?: () => void;
}>('document/moveDocuments');

export const moveDocumentToFolder = createAction<{
  input: { documentIds: string[]; folderId: string; isNotify?: boolean };
  file?: UploadFile;
  callBackSuccess?: () => void;
  callBackFailure?: () => void;
  onDestinationMissing?: () => void;
}>('document/moveDocumentToFolder');

export const checkThirdPartyStorage = createAction<{
  remoteIds: string[];
  /**
   * Match entries by `remoteId`, not by position, because the type promises neither the order nor
   * the length of `remoteIds`.
   */
  callbackSuccess?: (stored: StoredCloudFile[]) => void;
  callbackFailure?: () => void;
}>('document/checkThirdPartyStorage');

export const createDocumentByTemplateId = createAction<{
  /** Storage path of the form template. */
  from: string;
  remoteId: string;
  source: string;
  callbackSuccess?: (documentId: string) => void;
  callbackFailure?: () => void;
}>('document/createDocumentByTemplateId');

/**
 * A missing document or missing access triggers both failure callbacks, other errors only
 * `callBackFailure`. Put cleanup in `callBackFailure` alone, or it runs twice.
 */
export const getDocumentDetail = createAction<{
  documentId: string;
  withoutAnnotations?: boolean;
  callBackPermissionSuccess?: (document: DocumentData) => void;
  /** Called if the document doesn't exist or the user has no access. The caller must tell the user. */
  callBackPermissionFail?: () => void;
  /** Called whenever loading fails, also after `callBackPermissionFail`. */
  callBackFailure?: () => void;
  /** Aborted when the user no longer waits for the document. Later errors aren't shown. */
  signal?: AbortSignal;
}>('document/getDocumentDetail');

export const getNewAnnotationsByDocumentId = createAction<{
  documentId: string;
  callbackSuccess?: (annotations: AnnotationItem[]) => void;
  callbackFailure?: () => void;
}>('document/getNewAnnotationsByDocumentId');

/** Uploads a document's file, so that the service stores it from then on. */
export const uploadFileToServer = createAction<{
  /**
   * All fields of `DocumentData` are optional here. Without `_id`, this is a file on the device.
   */
  document: DocumentDetail;
  uri: string;
  clientId?: string;
  orgId?: string;
  isMyDocsInZurava?: boolean;
  teamId?: string;
  folderId?: string;
  isZurava?: boolean;
  isTeamUpload?: boolean;
  /**
   * Check `total` before computing a share: 512 of 2048 bytes is 25%, but an undefined total gives
   * NaN.
   */
  onProgress?: (event: { loaded: number; total?: number }) => void;
  callbackSuccess?: () => void;
  callbackFailure?: () => void;
}>('document/uploadFileToServer');

/**
 * `earlier` has the shape that `readBookmarks` returns, so it must be read before the change is
 * applied. Passing it to `withBookmarks` undoes the change for those users and pages only. If a
 * user had no bookmark on page 3, the entry has an empty message, so the new bookmark is removed,
 * and the page's entry too if nobody else has one there.
 */
export const updateBookmarks = createAction<
  BookmarkUpdate &
    AtPageRevision & {
      /** The bookmarks before the change, in case the server rejects it. */
      earlier: BookmarkChange[];
      callBackSuccess?: () => void;
      callBackFailure?: () => void;
    }
>('document/updateBookmarks');

export const confirmUpdatingAnnotationOfAnother = createAction<{
  authorEmails: string[];
  action: string;
  documentId: string;
  remoteId: string;
}>('document/confirmUpdatingAnnotationOfAnother');

/**
 * Shared by three triggers, for sharees, organization sharees and access requests, so a new field
 * applies to all of them.
 */
export interface ShareesRequest {
  documentId: string;
  clientId?: string;
  /** Keeps the current list visible and shows no error, for requests that the user didn't start. */
  isQuiet?: boolean;
}

export const getShareesDocument = createAction<ShareesRequest>('document/getShareesDocument');

export const getShareesDocumentOrg = createAction<ShareesRequest>('document/getShareesDocumentOrg');

/** Loads the next page of members or access requests. */
export const getNextSharees = createAction<{ documentId: string; list: keyof DocumentState['followingPages'] }>(
  'document/getNextSharees',
);

export const getRequestAccessListData = createAction<ShareesRequest>('document/getRequestAccessListData');

export const updateUserPermission = createAction<{
  documentId: string;
  role: string;
  /**
   * Identifies the person, as `userId` may be missing.
   */
  email: string;
  currentRole?: string;
  userId?: string;
  isMemberList?: boolean;
  isZurava?: boolean;
}>('document/updateUserPermission');

export const deleteUserPermission = createAction<{ documentId: string; email: string; userId?: string }>(
  'document/deleteUserPermission',
);

/**
 * Has no callbacks: the people found belong in `userFound`, and `loadingFindShareUser` tells
 * whether a search is running. `documentId` is optional because `targetType` also allows a search
 * that isn't about a document.
 */
export const findUserShare = createAction<{
  searchKey: string;
  documentId?: string;
  targetType?: 'DOCUMENT' | 'ORGANIZATION_CREATION';
  hideLoading?: boolean;
}>('document/findUserShare');

export const acceptRequestPermission = createAction<{
  documentId: string;
  /**
   * A list, so that one action can settle several requests.
   */
  requesterIds: string[];
  role?: string[];
  notificationId?: string;
  isMyOrg?: boolean;
  isMyTeam?: boolean;
}>('document/acceptRequestPermission');

export const rejectRequestPermission = createAction<{
  documentId: string;
  requesterIds: string[];
  role?: string[];
  notificationId?: string;
}>('document/rejectRequestPermission');

/**
 * Names no people, so one role goes to a list as a whole. `followingPages` shows that the state
 * may hold only part of such a list.
 */
export interface BulkPermissionChange {
  documentId: string;
  role: string;
}

export const bulkUpdateDocumentInvitedList = createAction<{ input: BulkPermissionChange; withMembers?: boolean }>(
  'document/bulkUpdateDocumentInvitedList',
);

export const bulkUpdateDocumentMemberList = createAction<{ input: BulkPermissionChange }>(
  'document/bulkUpdateDocumentMemberList',
);
