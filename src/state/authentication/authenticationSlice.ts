import { createAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';
import type { RouteName } from '../navigation/routeName';
import type { CredentialsFromOpenGoogle, SignatureSignedUrl } from '../records';
import { type AuthenticationState, initialState } from './authenticationState';
import { sessionChanges } from './sessionChanges';
import { userChanges } from './userChanges';
import { workspaceChanges } from './workspaceChanges';

export const AUTHENTICATION_PREFIX = 'authentication';

const authenticationSlice = createAppSlice({
  name: AUTHENTICATION_PREFIX,
  initialState,
  reducers: { ...sessionChanges, ...workspaceChanges, ...userChanges },
});

export const {
  startAuthentication,
  authenticationSuccess,
  authenticationFail,
  setGoogleAuthorize,
  setDropboxAuthorize,
  signOut,
  reassertSession,
  resetError,
  updateUserStart,
  updateUserHasJoinedOrg,
  setIsNotify,
  setOrgSelect,
  reopenWorkspaceChoice,
  setNewOrgSelect,
  setListTeam,
  setTeamSelected,
  setAccountDeactivated,
  updateAvatar,
  updateMobileFeedbackMetaData,
  updateMetaDataUser,
  setUserSignatures,
  updateNotificationStatus,
  updateNotificationStatusByTab,
  setModeSelectTeam,
  setNewXmb,
  updateMigratedOrgUrlCurrentUser,
  updateHasInformedMyDocumentUploadUser,
  setUserSignatureSignedUrls,
  setLoadingSyncSignature,
  resetLoadingSyncSignature,
  setFinishedSetZurava,
  setLoadingGetLastAccessedOrg,
  setFetchTokenSuccess,
  setIsSignedIn,
  updateDefaultWorkspace,
} = authenticationSlice.actions;

export const authenticationReducer = authenticationSlice.reducer;
export { initialState };

// Triggers, handled by the sagas in `src/session`.

export const verifyToken = createAction('authentication/verifyToken');

export const signOutAllServices = createAction<{
  /** Also ends the session at the identity provider. */
  logOutOrySession: boolean;
  /** Needed if the session has already been removed from the state. */
  idToken?: string;
  callBackSuccess?: () => void;
}>('authentication/signOutAllServices');

export const updateAnnouncementBar = createAction('authentication/updateAnnouncementBar');

export const getRefreshToken = createAction('authentication/getRefreshToken');

export const deleteDefaultSignatures = createAction<{
  /** Indexes in the user's list of signatures. */
  signatures: number[];
  callBackSuccess?: () => void;
  callBackFailure?: () => void;
}>('authentication/deleteDefaultSignature');

export const getUserSignatureSignedUrls = createAction<{
  callBackSuccess?: (signatures: SignatureSignedUrl[]) => unknown;
  callBackFailed?: (error: unknown) => void;
}>('authentication/getUserSignatureSignedUrls');

export const signInWithTavix = createAction<{
  /** The identity provider's authorization code. */
  code: string;
  invitationEmail?: string;
  invitationToken?: string;
  /** True if users other than the invited one can sign in, too. */
  isInvitationOptional?: boolean;
  fromShareExtension?: boolean;
  /** True if a form template was waiting to be opened when the sign-in started. */
  formTemplateLink?: boolean;
}>('authentication/signInWithTavix');

export const getMe = createAction<{
  invitationToken?: string;
  skipOnboardingFlow?: boolean;
  callBackSuccess?: () => void;
}>('authentication/getMe');

/** Accepts an invitation to a Zurava. `callBack` receives the screen to open, if there is one. */
export const openInvitation = createAction<{ invitationToken: string; callBack: (screen?: RouteName) => void }>(
  'authentication/openInvitation',
);

export const autoSignInWithCredentialsFromOpenGoogle = createAction<CredentialsFromOpenGoogle & { documentId: string }>(
  'authentication/autoSignInWithCredentialsFromOpenGoogle',
);

/** Stores the payload. If it contains a new user, the error and crash reporters are told who it is. */
export const setAuthenticationState = createAction<Partial<AuthenticationState>>(
  'authentication/setAuthenticationState',
);

export const selectWorkspaceBeforeUpload = createAction<{
  callbackSuccess?: () => void;
  /** Called if the session ended meanwhile, or something newer needs a workspace. */
  callbackCancelled?: () => void;
}>('authentication/selectWorkspaceBeforeUpload');
