import { createFieldSelector } from '../createDeepEqualSelector';

export const getDocumentState = createFieldSelector((state) => state.document);
export const getLoadingDocument = createFieldSelector((state) => state.document.loading);
export const getDocumentDetailState = createFieldSelector((state) => state.document.documentDetail);
export const getPeopleInvitedListState = createFieldSelector((state) => state.document.peopleInvitedList);
export const getRequestAccessListState = createFieldSelector((state) => state.document.requestAccessList);
export const getShareesDocumentState = createFieldSelector((state) => state.document.shareesDocument);
export const getIsOpenViewerState = createFieldSelector((state) => state.document.isOpenViewer);
export const getLoadingFindShareUser = createFieldSelector((state) => state.document.loadingFindShareUser);
export const getDocumentPermissionState = createFieldSelector((state) => state.documentPermission);
export const getShareExtensionFileWaitingLogin = createFieldSelector(
  (state) => state.documentUpload.shareExtensionFileWaitingLogin,
);
export const getIsDocumentUploadingState = createFieldSelector((state) => state.documentUpload.uploading);
export const getUploadingBackground = createFieldSelector((state) => state.documentUpload.uploadingBackground);
export const getEventId = createFieldSelector((state) => state.documentUpload.eventId);
export const getTemplateDeepLink = createFieldSelector((state) => state.documentUpload.templateDeepLink);
export const getUserFoundState = createFieldSelector((state) => state.document.userFound);
