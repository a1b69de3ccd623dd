/*
 * Reads single fields of the root state for the document screens. The fields come from three
 * branches: `document`, `documentPermission` and `documentUpload`, so a selector here does not
 * always depend on the document slice. isOpenInViewer is a plain function instead of a field
 * selector, as it also takes a document id, and it compares that id with every entry of
 * `viewerDocuments`.
 */
import { createFieldSelector } from '../createDeepEqualSelector';
import type { RootState } from '../rootReducer';

/**
 * Covers the whole branch, including all lists, so its result changes far more often than that of
 * the single-field selectors below.
 */
export const getDocumentState = createFieldSelector((state) => state.document);
export const getLoadingDocument = createFieldSelector((state) => state.document.loading);
export const getDocumentDetailState = createFieldSelector((state) => state.document.documentDetail);
/** True if a viewer has the document open, even if another screen covers it. */
export const isOpenInViewer = ({ document }: RootState, documentId: string) =>
  Object.values(document.viewerDocuments).some(({ _id }) => _id === documentId);
export const getPeopleInvitedListState = createFieldSelector((state) => state.document.peopleInvitedList);
export const getRequestAccessListState = createFieldSelector((state) => state.document.requestAccessList);
export const getShareesDocumentState = createFieldSelector((state) => state.document.shareesDocument);
export const getIsOpenViewerState = createFieldSelector((state) => state.document.isOpenViewer);
export const getLoadingFindShareUser = createFieldSelector((state) => state.document.loadingFindShareUser);
/**
 * A separate branch of the root state, not a field of `state.document`.
 */
export const getDocumentPermissionState = createFieldSelector((state) => state.documentPermission);
export const getShareExtensionFileWaitingLogin = createFieldSelector(
  (state) => state.documentUpload.shareExtensionFileWaitingLogin,
);
export const getIsDocumentUploadingState = createFieldSelector((state) => state.documentUpload.uploading);
export const getUploadingBackground = createFieldSelector((state) => state.documentUpload.uploadingBackground);
export const getEventId = createFieldSelector((state) => state.documentUpload.eventId);
export const getTemplateDeepLink = createFieldSelector((state) => state.documentUpload.templateDeepLink);
export const getUserFoundState = createFieldSelector((state) => state.document.userFound);
