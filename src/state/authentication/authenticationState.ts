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

/** Local time to the second. Tabs tell by it whose session is newer, so each renewal counts as later than the one before. */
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
