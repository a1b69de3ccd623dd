import { combineReducers, type Reducer, type UnknownAction } from '@reduxjs/toolkit';
import { persistReducer } from 'redux-persist';
import { type ApplicationState, appReducer } from './app/appSlice';
import { authenticationReducer, signOut } from './authentication/authenticationSlice';
import type { AuthenticationState } from './authentication/authenticationState';
import { DocumentFilterTypes, isOnDevice } from './document/documentEnums';
import { documentReducer, initialState as documentStart } from './document/documentSlice';
import type { DocumentState } from './document/documentState';
import {
  type DocumentPermissionState,
  documentPermissionReducer,
  initialState as documentPermissionStart,
} from './documentPermission/documentPermissionSlice';
import {
  type DocumentUploadState,
  documentUploadReducer,
  initialState as documentUploadStart,
} from './documentUpload/documentUploadSlice';
import { folderReducer, initialState as folderStart } from './folder/folderSlice';
import type { FolderState } from './folder/folderState';
import { type HomeState, homeReducer, setSelected, setTab } from './home/homeSlice';
import { tabLists } from './home/tabLists';
import {
  type NotificationState,
  notificationReducer,
  initialState as notificationStart,
} from './notification/notificationSlice';
import {
  type OrganizationState,
  organizationReducer,
  initialState as organizationStart,
} from './organization/organizationSlice';
import { type ProfileState, profileReducer, initialState as profileStart } from './profile/profileSlice';
import { type RatingState, ratingReducer } from './rating/ratingSlice';
import { reduxLocalStorage } from './reduxLocalStorage';
import { type ViewerState, viewerReducer, initialState as viewerStart } from './viewer/viewerSlice';
import { type WebsocketState, websocketReducer, initialState as websocketStart } from './websocket/websocketSlice';

export interface RootState {
  app: ApplicationState;
  authentication: AuthenticationState;
  document: DocumentState;
  documentPermission: DocumentPermissionState;
  documentUpload: DocumentUploadState;
  notification: NotificationState;
  viewer: ViewerState;
  websocket: WebsocketState;
  organization: OrganizationState;
  profile: ProfileState;
  folder: FolderState;
  home: HomeState;
  rating: RatingState;
}

/** Persists a slice except for `unsavedFields`, which are reset at every app start. */
const saved = <State>(key: string, reducer: Reducer<State>, unsavedFields: (keyof State & string)[]) =>
  persistReducer({ key, storage: reduxLocalStorage, blacklist: unsavedFields, timeout: 0 }, reducer);

export const allReducer = combineReducers({
  app: saved('app', appReducer, [
    'loading',
    'semanticVersion',
    'releasedTimestamp',
    'requiredUpdate',
    'receiveOptionalUpdate',
    'showInternalError',
    'triggerShowRequestPermissionNoti',
    'openWithAndroidAppState',
    'isConnected',
    'currentScreen',
    'isInitDeepLink',
    // Not persisted: if the app is killed while the sign-in page is open, the flag would never be cleared.
    'isOpenSignInModal',
    'isSessionExpired',
  ]),
  authentication: saved('authentication', authenticationReducer, [
    'error',
    'fetchTokenSuccess',
    'loadingSyncSignature',
    'finishedSetZurava',
    'loadingGetLastAccessedOrg',
  ]),
  document: documentReducer,
  documentPermission: documentPermissionReducer,
  documentUpload: documentUploadReducer,
  notification: notificationReducer,
  viewer: viewerReducer,
  websocket: websocketReducer,
  organization: organizationReducer,
  profile: profileReducer,
  folder: folderReducer,
  home: homeReducer,
  rating: saved('rating', ratingReducer, ['shouldShowRatingPrompt']),
}) as unknown as Reducer<RootState>;

const signedOutSlices = {
  document: documentStart,
  documentPermission: documentPermissionStart,
  documentUpload: documentUploadStart,
  notification: notificationStart,
  viewer: viewerStart,
  websocket: websocketStart,
  organization: organizationStart,
  profile: profileStart,
  folder: folderStart,
} satisfies Partial<RootState>;

/** An open viewer stays open on sign-out. A file on the device also stays the document that others work on. */
const withOpenDocuments = ({ document: { documentDetail, viewerDocuments } }: RootState) => ({
  document: { ...documentStart, viewerDocuments, documentDetail: isOnDevice(documentDetail) ? documentDetail : {} },
});

/** Clears the team's lists when the team changes. The old ones would stay if loading the new ones fails. */
const withoutTeamLists = (state: RootState): RootState => ({
  ...state,
  document: { ...state.document, teamDocs: documentStart.teamDocs },
  folder: { ...state.folder, teamFolders: folderStart.teamFolders },
});

/** Clears prompts triggered by the user who signs out, so that the next user doesn't see them. */
const withoutPendingPrompts = ({ app, rating }: RootState) => ({
  app: { ...app, triggerShowRequestPermissionNoti: false },
  rating: { ...rating, shouldShowRatingPrompt: false },
});

/** Removes documents from the selection that are no longer in the visible list. */
const withoutGoneSelection = (state: RootState): RootState => {
  const { documents } = state.document[tabLists[state.home.tab].documents];
  const shown = new Set([...documents, ...state.folder.folderDocs.documents].map(({ _id }) => _id));
  const selected = state.home.selected.filter(({ _id }) => shown.has(_id));
  const isWhole = selected.length === state.home.selected.length;
  return isWhole ? state : { ...state, home: homeReducer(state.home, setSelected(selected)) };
};

/** Leaves tabs that the selected workspace doesn't have: that of the Zurava, and Teams if the user is in none. */
const withoutMissingTab = (state: RootState): RootState => {
  const { organization } = state.authentication.organizationSelect ?? {};
  const hasTab: Partial<Record<DocumentFilterTypes, boolean>> = {
    [DocumentFilterTypes.Zurava]: !!organization,
    [DocumentFilterTypes.Team]: !!organization?.teams?.length,
  };
  if (hasTab[state.home.tab] !== false) return state;
  return { ...state, home: homeReducer(state.home, setTab(DocumentFilterTypes.MyDocument)) };
};

/** On sign-out, the feature slices are reset. Device settings and the state of Home are kept. */
export const rootReducer = (state: RootState | undefined, action: UnknownAction): RootState => {
  const next = withoutMissingTab(
    allReducer(
      state && signOut.match(action)
        ? { ...state, ...withoutPendingPrompts(state), ...signedOutSlices, ...withOpenDocuments(state) }
        : state,
      action,
    ),
  );
  const isSameTeam = next.authentication.teamSelected?._id === state?.authentication.teamSelected?._id;
  const following = isSameTeam ? next : withoutTeamLists(next);
  const haveListsChanged = following.document !== state?.document || following.folder !== state?.folder;
  return haveListsChanged && following.home.selected.length > 0 ? withoutGoneSelection(following) : following;
};
