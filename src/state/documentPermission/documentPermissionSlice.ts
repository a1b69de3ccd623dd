import { createAction, type PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';
import type { DocumentLinkPermission, DocumentLinkType } from '../document/documentEnums';
import type { ExtractedError } from '../records';

export interface DocumentPermissionState {
  loading: boolean;
  /** True if the last access request succeeded. */
  success: boolean;
  error?: ExtractedError;
}

export const initialState: DocumentPermissionState = { loading: false, success: false, error: undefined };

const documentPermissionSlice = createAppSlice({
  name: 'documentPermission',
  initialState,
  reducers: {
    documentPermissionStart: () => ({ loading: true, success: false, error: undefined }),
    documentPermissionSuccess(state) {
      state.loading = false;
      state.success = true;
    },
    documentPermissionFail(state, { payload }: PayloadAction<ExtractedError>) {
      state.loading = false;
      state.error = payload;
    },
    setLoadingDocumentPermission(state, { payload }: PayloadAction<boolean>) {
      state.loading = payload;
    },
    resetDocumentPermission: () => initialState,
  },
});

export const {
  documentPermissionStart,
  documentPermissionSuccess,
  documentPermissionFail,
  setLoadingDocumentPermission,
  resetDocumentPermission,
} = documentPermissionSlice.actions;

export const documentPermissionReducer = documentPermissionSlice.reducer;

// Triggers, handled by the sharing sagas.

/** Contains only what the user has changed. Another device may have changed the rest. */
export const updateSharingSetting = createAction<{
  documentId: string;
  linkType?: DocumentLinkType;
  permission?: DocumentLinkPermission;
  callbackSuccess?: () => void;
}>('documentPermission/updateShareSetting');

export const readSharingSetting = createAction<{ documentId: string }>('documentPermission/readShareSetting');

export const requestAccessDocument = createAction<{
  documentId: string;
  documentRole: DocumentLinkPermission;
  message?: string;
  /** Called with false if the owner hasn't received the request and it can be sent again. */
  onFinished?: (isSettled: boolean) => void;
}>('document/requestAccessDocument');

export const addUserToDocument = createAction<{
  documentId: string;
  emails: string[];
  message?: string;
  role: string;
  users?: { _id?: string; email: string; name?: string }[];
  /** Called once the server has accepted the invitation or sending it has failed. */
  onFinished?: (isSent: boolean) => void;
}>('document/addUserToDocument');
