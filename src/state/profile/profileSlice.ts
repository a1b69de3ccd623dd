/*
 * Holds a single flag for the upload of the profile picture and declares the triggers for changing
 * the user's name and avatar. The triggers have no case in this slice's reducer, so the flag
 * changes only through `setLoadingUploadProfilePicture`, which must be dispatched separately at
 * the start and end of an upload.
 */
import { createAction, type PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';

export interface ProfileState {
  loadingUploadProfilePicture: boolean;
}

/**
 * The root reducer also puts this object back on sign-out, so the flag doesn't carry over to the
 * next user.
 */
export const initialState: ProfileState = { loadingUploadProfilePicture: false };

const profileSlice = createAppSlice({
  name: 'profile',
  initialState,
  reducers: {
    setLoadingUploadProfilePicture(state, { payload }: PayloadAction<boolean>) {
      state.loadingUploadProfilePicture = payload;
    },
  },
});

export const { setLoadingUploadProfilePicture } = profileSlice.actions;

export const profileReducer = profileSlice.reducer;

// Triggers, handled by the profile sagas.

export const updateUser = createAction<{ name: string; oldName?: string }>('authentication/updateUser');

export const uploadAvatarToServer = createAction<{
  image: { filename: string; path: string; size?: number; mime: string };
}>('authentication/uploadAvatarToServer');

export const removeAvatar = createAction('authentication/removeAvatar');
