import type { PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';

/** A file shared with the app, waiting until it can be opened. */
export interface ShareExtensionFile {
  fromShareExtension: true;
  urlLocal: string;
  nameDocument: string;
  sizeFile?: number;
  isPendingOpenSignIn?: boolean;
}

export interface DocumentUploadState {
  /** Groups the tracking events of one shared file; otherwise empty. */
  eventId: string;
  uploading: boolean;
  shareExtensionFileWaitingLogin?: ShareExtensionFile;
  uploadingBackground: boolean;
  /** A link to a form template, kept until the user has signed in and has a Zurava. */
  templateDeepLink?: string;
}

export const initialState: DocumentUploadState = {
  eventId: '',
  uploading: false,
  shareExtensionFileWaitingLogin: undefined,
  uploadingBackground: false,
  templateDeepLink: undefined,
};

const documentUploadSlice = createAppSlice({
  name: 'documentUpload',
  initialState,
  reducers: {
    setEventId(state, { payload }: PayloadAction<string>) {
      state.eventId = payload;
    },
    setUploadingDocument(state, { payload }: PayloadAction<boolean>) {
      state.uploading = payload;
    },
    setUploadingBackground(state, { payload }: PayloadAction<boolean>) {
      state.uploadingBackground = payload;
    },
    // A file and a template link replace each other. A replaced file is still on the device and is offered again later.
    setShareExtensionFileWaitingLogin(state, { payload }: PayloadAction<ShareExtensionFile | undefined>) {
      if (payload) state.templateDeepLink = undefined;
      state.shareExtensionFileWaitingLogin = payload;
    },
    setTemplateDeepLink(state, { payload }: PayloadAction<string | undefined>) {
      if (payload) state.shareExtensionFileWaitingLogin = undefined;
      state.templateDeepLink = payload;
    },
    resetDocumentUpload: ({ eventId }) => ({ ...initialState, eventId }),
  },
});

export const {
  setEventId,
  setUploadingDocument,
  setUploadingBackground,
  setShareExtensionFileWaitingLogin,
  setTemplateDeepLink,
  resetDocumentUpload,
} = documentUploadSlice.actions;

export const documentUploadReducer = documentUploadSlice.reducer;
