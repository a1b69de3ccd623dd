import dayjs from 'dayjs';
import type { ExtractedError, OrgSelect, SignatureSignedUrl, TeamData, UserData } from '../records';
import { LoadingGetLastAccessedOrgState } from './authenticationEnums';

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
  /** True if the server has confirmed the session since app start, or since the app last went to the background. */
  fetchTokenSuccess: boolean;
  /** When this session started, was renewed or ended. If two browser tabs differ, the later one wins. */
  lastTimeGetNewRefreshToken: string;
  /** Undefined in the personal workspace. */
  organizationSelect?: OrgSelect;
  teamSelected?: TeamData;
  /** Sent with every request. Set once per session. */
  xmb: string;
  modeSelectTeam: boolean;
  userSignatureSignedUrls: SignatureSignedUrl[];
  loadingSyncSignature: { isVisible: boolean; percent: number };
  finishedSetZurava: boolean;
  /** True if the workspace was chosen since sign-in. Later session checks then keep it. */
  hasChosenWorkspace: boolean;
  idToken: string;
  loadingGetLastAccessedOrg: LoadingGetLastAccessedOrgState;
  isSignedIn: boolean;
}

/**
 * Returns the current time, at least one second after `earlier`. Browser tabs compare these times to find the newer
 * session, so each renewal needs a later one.
 */
export const nextRenewalTime = (earlier?: string) =>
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
