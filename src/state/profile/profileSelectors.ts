/*
 * Reads the picture upload flag of the profile slice from the root state.
 */
import { createFieldSelector } from '../createDeepEqualSelector';

export const getLoadingUploadProfilePictureState = createFieldSelector(
  (state) => state.profile.loadingUploadProfilePicture,
);
