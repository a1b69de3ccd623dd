import { createAction, type PayloadAction } from '@reduxjs/toolkit';
import dayjs from 'dayjs';
import { createAppSlice } from '../createAppSlice';
import type { RouteName } from '../navigation/routeName';
import type { IStateNotificationStatus } from '../notification/notificationEnums';
import type {
  CredentialsFromOpenGoogle,
  ExtractedError,
  MobileFeedbackModalStatus,
  NotificationStatus,
  OrgSelect,
  SignatureSignedUrl,
  TeamData,
  UserData,
} from '../records';
import { changeCounters } from './notificationCounters';

export const AUTHENTICATION_PREFIX = 'authentication';

/** Progress of choosing the workspace after sign-in. */
export const LoadingGetLastAccessedOrgState = {
  START: 'START',
  INPROGRESS: 'INPROGRESS',
  FINISHED: 'FINISHED',
} as const;
export type LoadingGetLastAccessedOrgState =
  (typeof LoadingGetLastAccessedOrgState)[keyof typeof LoadingGetLastAccessedOrgState];

/** How a sign-in was reached, as it is tracked. */
export const Flow = {
  Direct: 'Direct',
  Google: 'Google',
  ShareExtension: 'ShareExtension',
  TemplateLink: 'TemplateLink',
} as const;
export type Flow = (typeof Flow)[keyof typeof Flow];

export const RatingModalStatus = {
  NEVER_INTERACT: 'NEVER_INTERACT',
  OPEN: 'OPEN',
  HIDE: 'HIDE',
} as const;
export type RatingModalStatus = (typeof RatingModalStatus)[keyof typeof RatingModalStatus];

export interface AuthenticationState {
  isSuccess: boolean;
  error: Partial<ExtractedError>;
  /** Empty when signed out. */
  currentUser: Partial<UserData>;
  accessToken: string;
  refreshToken: string;
  dropboxToken: string;
  dropboxRefreshToken: string;
  dropboxEmail: string;
  /** Milliseconds since the epoch. */
  dropboxTokenExpiration: number;
  googleEmail: string;
  googleAccessToken: string;
  /** Milliseconds since the epoch. */
  googleTokenExpiration: number;
  /** The session was confirmed since start or since the app last went to the background. */
  fetchTokenSuccess: boolean;
  /** When this session began, was renewed or ended; of two tabs that differ, the later one is right. */
  lastTimeGetNewRefreshToken: string;
  /** None means the personal workspace. */
  organizationSelect?: OrgSelect;
  teamSelected?: TeamData;
  /** Sent with every request; set once a session. */
  xmb: string;
  modeSelectTeam: boolean;
  userSignatureSignedUrls: SignatureSignedUrl[];
  loadingSyncSignature: { isVisible: boolean; percent: number };
  finishedSetZurava: boolean;
  /** The workspace was chosen since sign-in, so a session that is merely checked again keeps it. */
  hasChosenWorkspace: boolean;
  idToken: string;
  loadingGetLastAccessedOrg: LoadingGetLastAccessedOrgState;
  isSignedIn: boolean;
}

interface DropboxAuthorization {
  dropboxToken?: string;
  dropboxEmail?: string;
  dropboxRefreshToken?: string;
  dropboxTokenExpiration?: number;
}

const GOOGLE_TOKEN_LIFETIME = 3_600_000;

/** Local time to the second. Tabs tell by it whose session is newer, so each renewal counts as later than the one before. */
const nextRenewalTime = (earlier?: string) =>
  dayjs(Math.max(Date.now(), earlier ? dayjs(earlier).add(1, 'second').valueOf() : 0)).format();

export const initialState: AuthenticationState = {
  isSuccess: false,
  error: {},
  currentUser: {},
  accessToken: '',
  refreshToken: '',
  dropboxToken: '',
  dropboxRefreshToken: '',
  dropboxEmail: '',
  dropboxTokenExpiration: 0,
  googleEmail: '',
  googleAccessToken: '',
  googleTokenExpiration: 0,
  fetchTokenSuccess: false,
  lastTimeGetNewRefreshToken: nextRenewalTime(),
  organizationSelect: undefined,
  teamSelected: undefined,
  xmb: '',
  modeSelectTeam: false,
  userSignatureSignedUrls: [],
  loadingSyncSignature: { isVisible: false, percent: 0 },
  finishedSetZurava: false,
  hasChosenWorkspace: false,
  idToken: '',
  loadingGetLastAccessedOrg: LoadingGetLastAccessedOrgState.START,
  isSignedIn: false,
};

const authenticationSlice = createAppSlice({
  name: AUTHENTICATION_PREFIX,
  initialState,
  reducers: {
    startAuthentication(state) {
      state.isSuccess = false;
      state.error = {};
      state.fetchTokenSuccess = false;
      state.loadingGetLastAccessedOrg = LoadingGetLastAccessedOrgState.START;
    },
    authenticationSuccess(state, { payload }: PayloadAction<Partial<AuthenticationState>>) {
      state.isSuccess = true;
      state.isSignedIn = true;
      state.fetchTokenSuccess = payload.fetchTokenSuccess ?? state.fetchTokenSuccess;
      const isNewSession = Boolean(payload.refreshToken) && payload.refreshToken !== state.refreshToken;
      if (isNewSession) state.lastTimeGetNewRefreshToken = nextRenewalTime(state.lastTimeGetNewRefreshToken);
      state.lastTimeGetNewRefreshToken = payload.lastTimeGetNewRefreshToken || state.lastTimeGetNewRefreshToken;
      if (payload.currentUser) {
        const { createdAt, lastLogin } = payload.currentUser;
        Object.assign(state.currentUser, payload.currentUser);
        if (createdAt && createdAt === lastLogin) state.currentUser.isNotify = true;
      }
      state.accessToken = payload.accessToken || state.accessToken;
      state.refreshToken = payload.refreshToken || state.refreshToken;
      state.googleEmail = payload.googleEmail || state.googleEmail;
      state.googleAccessToken = payload.googleAccessToken || state.googleAccessToken;
      state.idToken = payload.idToken || state.idToken;
      state.xmb = state.xmb || payload.xmb || '';
    },
    authenticationFail(state, { payload }: PayloadAction<ExtractedError | undefined>) {
      state.isSuccess = false;
      if (payload) state.error = payload;
    },
    setGoogleAuthorize(state, { payload }: PayloadAction<{ accessToken?: string; email?: string }>) {
      if (payload.accessToken !== state.googleAccessToken) {
        state.googleTokenExpiration = Date.now() + GOOGLE_TOKEN_LIFETIME;
      }
      state.googleAccessToken = payload.accessToken ?? state.googleAccessToken;
      state.googleEmail = payload.email ?? state.googleEmail;
    },
    setDropboxAuthorize(state, { payload }: PayloadAction<DropboxAuthorization>) {
      state.dropboxToken = payload.dropboxToken ?? state.dropboxToken;
      state.dropboxEmail = payload.dropboxEmail ?? state.dropboxEmail;
      state.dropboxRefreshToken = payload.dropboxRefreshToken ?? state.dropboxRefreshToken;
      state.dropboxTokenExpiration = payload.dropboxTokenExpiration ?? state.dropboxTokenExpiration;
    },
    signOut: ({ lastTimeGetNewRefreshToken }) => ({
      ...initialState,
      lastTimeGetNewRefreshToken: nextRenewalTime(lastTimeGetNewRefreshToken),
    }),
    /** Makes the session count as newer than what another tab has saved meanwhile, so that it is saved again. */
    reassertSession(state) {
      state.lastTimeGetNewRefreshToken = nextRenewalTime(state.lastTimeGetNewRefreshToken);
    },
    resetError(state) {
      state.error = {};
    },
    updateUserStart(state, { payload }: PayloadAction<string>) {
      state.currentUser.name = payload;
    },
    updateUserHasJoinedOrg(state, { payload }: PayloadAction<boolean>) {
      state.currentUser.hasJoinedOrg = payload;
    },
    setIsNotify(state, { payload }: PayloadAction<boolean>) {
      state.currentUser.isNotify = payload;
    },
    /** Selects a workspace; the lists of documents and folders start anew. */
    setOrgSelect(state, { payload }: PayloadAction<{ org?: OrgSelect }>) {
      state.organizationSelect = payload.org;
      state.hasChosenWorkspace = true;
    },
    /** The next check of the session chooses the workspace as after a sign-in. */
    reopenWorkspaceChoice(state) {
      state.hasChosenWorkspace = false;
    },
    /** Renews the record of the selected workspace; the lists stay. */
    setNewOrgSelect(state, { payload }: PayloadAction<{ org?: OrgSelect }>) {
      state.organizationSelect = payload.org;
    },
    setListTeam(state, { payload }: PayloadAction<TeamData[]>) {
      if (state.organizationSelect?.organization) state.organizationSelect.organization.teams = payload;
    },
    setTeamSelected(state, { payload }: PayloadAction<TeamData | undefined>) {
      state.teamSelected = payload;
    },
    /** From now on a refused session means that the account is gone. */
    setAccountDeactivated(state) {
      state.currentUser.deletedAt = dayjs().format();
    },
    updateAvatar(state, { payload }: PayloadAction<string>) {
      state.currentUser.avatarRemoteId = payload;
    },
    updateMobileFeedbackMetaData(state, { payload }: PayloadAction<MobileFeedbackModalStatus>) {
      const rating = state.currentUser.metadata?.rating;
      if (rating) rating.mobileFeedbackModalStatus = payload;
    },
    updateMetaDataUser(state, { payload }: PayloadAction<boolean>) {
      if (state.currentUser.metadata) state.currentUser.metadata.hasShownMobileFreeToolsBanner = payload;
    },
    setUserSignatures(state, { payload }: PayloadAction<string[]>) {
      state.currentUser.signatures = payload;
    },
    updateNotificationStatus(state, { payload }: PayloadAction<NotificationStatus>) {
      state.currentUser.notificationStatus = payload;
    },
    updateNotificationStatusByTab(
      state,
      { payload }: PayloadAction<{ tab?: string; notificationState: IStateNotificationStatus; count?: number }>,
    ) {
      const { notificationStatus } = state.currentUser;
      if (!notificationStatus) return;
      const { tab, notificationState, count } = payload;
      state.currentUser.notificationStatus = changeCounters(notificationStatus, tab, notificationState, count);
    },
    setModeSelectTeam(state, { payload }: PayloadAction<boolean>) {
      state.modeSelectTeam = payload;
    },
    setNewXmb(state, { payload }: PayloadAction<string>) {
      if (state.currentUser._id) state.xmb = payload;
    },
    updateMigratedOrgUrlCurrentUser(state, { payload }: PayloadAction<{ migratedOrgUrl?: string | null }>) {
      state.currentUser.migratedOrgUrl = payload.migratedOrgUrl;
    },
    updateHasInformedMyDocumentUploadUser(state, { payload }: PayloadAction<boolean>) {
      if (state.currentUser.metadata) state.currentUser.metadata.hasInformedMyDocumentUpload = payload;
    },
    setUserSignatureSignedUrls(state, { payload }: PayloadAction<SignatureSignedUrl[]>) {
      state.userSignatureSignedUrls = payload;
    },
    setLoadingSyncSignature(state, { payload }: PayloadAction<{ isVisible?: boolean; percent?: number }>) {
      Object.assign(state.loadingSyncSignature, payload);
    },
    resetLoadingSyncSignature(state) {
      state.loadingSyncSignature = { isVisible: false, percent: 0 };
    },
    setFinishedSetZurava(state, { payload }: PayloadAction<boolean>) {
      state.finishedSetZurava = payload;
    },
    setLoadingGetLastAccessedOrg(state, { payload }: PayloadAction<LoadingGetLastAccessedOrgState>) {
      state.loadingGetLastAccessedOrg = payload;
    },
    setFetchTokenSuccess(state, { payload }: PayloadAction<boolean>) {
      state.fetchTokenSuccess = payload;
    },
    setIsSignedIn(state, { payload }: PayloadAction<boolean>) {
      state.isSignedIn = payload;
    },
    updateDefaultWorkspace(state, { payload }: PayloadAction<{ orgId?: string }>) {
      if (payload.orgId && state.currentUser.setting) state.currentUser.setting.defaultWorkspace = payload.orgId;
    },
  },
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

// Triggers: the session's workers answer them.

export const verifyToken = createAction('authentication/verifyToken');

export const signOutAllServices = createAction<{
  /** Also ends the session at the identity provider. */
  logOutOrySession: boolean;
  /** Of a session that the state has forgotten already. */
  idToken?: string;
  callBackSuccess?: () => void;
}>('authentication/signOutAllServices');

export const updateAnnouncementBar = createAction('authentication/updateAnnouncementBar');

export const getRefreshToken = createAction('authentication/getRefreshToken');

export const deleteDefaultSignatures = createAction<{
  /** Positions in the user's list of signatures. */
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
  fromShareExtension?: boolean;
  /** A form template was waiting when the sign-in began. */
  formTemplateLink?: boolean;
}>('authentication/signInWithTavix');

export const getMe = createAction<{
  invitationToken?: string;
  skipOnboardingFlow?: boolean;
  callBackSuccess?: () => void;
}>('authentication/getMe');

/** Takes up an invitation to a Zurava. `callBack` gets the screen to go to, if there is one. */
export const followInvitation = createAction<{ invitationToken: string; callBack: (screen?: RouteName) => void }>(
  'authentication/followInvitation',
);

export const autoSignInWithCredentialsFromOpenGoogle = createAction<CredentialsFromOpenGoogle & { documentId: string }>(
  'authentication/autoSignInWithCredentialsFromOpenGoogle',
);

/** Identifies a newly known user to the reporters, then stores the payload. */
export const setAuthenticationState = createAction<Partial<AuthenticationState>>(
  'authentication/setAuthenticationState',
);

export const selectWorkspaceBeforeUpload = createAction<{ callbackSuccess?: () => void }>(
  'authentication/selectWorkspaceBeforeUpload',
);
