/*
 * Changes the part of the authentication state that describes the session: its tokens, its outcome
 * flags and the accounts of the cloud drives. `signOut` returns a whole new state, while the
 * others assign to the state they are given. The renewal time links them: a new session, a
 * sign-out and `reassertSession` each set it through `nextRenewalTime`, and `compareSessions`
 * reads it to decide which tab's session is newer.
 */
import type { PayloadAction } from '@reduxjs/toolkit';
import type { ExtractedError } from '../records';
import { LoadingGetLastAccessedOrgState } from './authenticationEnums';
import { type AuthenticationState, initialState, nextRenewalTime } from './authenticationState';

interface DropboxAuthorization {
  dropboxToken?: string;
  dropboxEmail?: string;
  dropboxRefreshToken?: string;
  dropboxTokenExpiration?: number;
}

/**
 * One hour in milliseconds, counted from the moment a different token arrives.
 */
const GOOGLE_TOKEN_LIFETIME = 3_600_000;

/** Reducers for the tokens of the service and the cloud drives. */
export const sessionChanges = {
  // Clears the outcome of the last attempt but keeps the tokens, the user and `isSignedIn`.
  startAuthentication(state: AuthenticationState) {
    state.isSuccess = false;
    state.error = {};
    state.fetchTokenSuccess = false;
    state.loadingGetLastAccessedOrg = LoadingGetLastAccessedOrgState.START;
  },
  authenticationSuccess(state: AuthenticationState, { payload }: PayloadAction<Partial<AuthenticationState>>) {
    state.isSuccess = true;
    state.isSignedIn = true;
    state.fetchTokenSuccess = payload.fetchTokenSuccess ?? state.fetchTokenSuccess;
    // Must be worked out before the refresh token is stored below, or the two would always match.
    // A payload without a refresh token, such as one with only user data, isn't a new session.
    const isNewSession = Boolean(payload.refreshToken) && payload.refreshToken !== state.refreshToken;
    if (isNewSession) state.lastTimeGetNewRefreshToken = nextRenewalTime(state.lastTimeGetNewRefreshToken);
    // A time in the payload wins over the one just worked out, so a session that brings its own
    // time keeps it.
    state.lastTimeGetNewRefreshToken = payload.lastTimeGetNewRefreshToken || state.lastTimeGetNewRefreshToken;
    if (payload.currentUser) {
      const { createdAt, lastLogin } = payload.currentUser;
      Object.assign(state.currentUser, payload.currentUser);
      // Equal times mean the first login. Otherwise the flag stays as it is.
      if (createdAt && createdAt === lastLogin) state.currentUser.isNotify = true;
    }
    // With `||`, an empty string also keeps the old token, so a success can't clear one.
    state.accessToken = payload.accessToken || state.accessToken;
    state.refreshToken = payload.refreshToken || state.refreshToken;
    state.googleEmail = payload.googleEmail || state.googleEmail;
    state.googleAccessToken = payload.googleAccessToken || state.googleAccessToken;
    state.idToken = payload.idToken || state.idToken;
    // The other way round from the tokens: the first value stays, and only `setNewXmb` replaces it
    // during a session.
    state.xmb = state.xmb || payload.xmb || '';
  },
  authenticationFail(state: AuthenticationState, { payload }: PayloadAction<ExtractedError | undefined>) {
    state.isSuccess = false;
    if (payload) state.error = payload;
  },
  setGoogleAuthorize(state: AuthenticationState, { payload }: PayloadAction<{ accessToken?: string; email?: string }>) {
    if (payload.accessToken !== state.googleAccessToken) {
      state.googleTokenExpiration = Date.now() + GOOGLE_TOKEN_LIFETIME;
    }
    // Unlike `authenticationSuccess`, this accepts an empty string, which clears the token.
    state.googleAccessToken = payload.accessToken ?? state.googleAccessToken;
    state.googleEmail = payload.email ?? state.googleEmail;
  },
  setDropboxAuthorize(state: AuthenticationState, { payload }: PayloadAction<DropboxAuthorization>) {
    state.dropboxToken = payload.dropboxToken ?? state.dropboxToken;
    state.dropboxEmail = payload.dropboxEmail ?? state.dropboxEmail;
    state.dropboxRefreshToken = payload.dropboxRefreshToken ?? state.dropboxRefreshToken;
    state.dropboxTokenExpiration = payload.dropboxTokenExpiration ?? state.dropboxTokenExpiration;
  },
  /** `endedAt` is set if another tab has signed out. A newer time would also end a session started there since. */
  signOut: (
    { lastTimeGetNewRefreshToken }: AuthenticationState,
    { payload: endedAt }: PayloadAction<string | undefined>,
  ): AuthenticationState => ({
    ...initialState,
    lastTimeGetNewRefreshToken: endedAt ?? nextRenewalTime(lastTimeGetNewRefreshToken),
  }),
  /** Makes this session newer than the one that another tab has saved, so that it gets saved again. */
  reassertSession(state: AuthenticationState) {
    state.lastTimeGetNewRefreshToken = nextRenewalTime(state.lastTimeGetNewRefreshToken);
  },
  resetError(state: AuthenticationState) {
    state.error = {};
  },
  setNewXmb(state: AuthenticationState, { payload }: PayloadAction<string>) {
    // Ignored without a user, as after sign-out.
    if (state.currentUser._id) state.xmb = payload;
  },
  setFetchTokenSuccess(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    state.fetchTokenSuccess = payload;
  },
  setIsSignedIn(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    state.isSignedIn = payload;
  },
};
