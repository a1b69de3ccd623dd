import { isAnyOf, type PayloadAction } from '@reduxjs/toolkit';
import dayjs from 'dayjs';
import { isIOS } from '@/platform/platformInfo';
import { getPackageVersion } from '@/platform/settings/appVersion';
import { authenticationSuccess, signOut } from '../authentication/authenticationSlice';
import { createAppSlice } from '../createAppSlice';
import type { RouteName } from '../navigation/routeName';
import { isForcedUpdate, isOptionalUpdate } from './versionComparison';

export const IApplePencilMode = {
  FingerAndPencil: 'fingerAndPencil',
  PencilOnly: 'pencilOnly',
  SystemDefault: 'systemDefault',
} as const;
export type IApplePencilMode = (typeof IApplePencilMode)[keyof typeof IApplePencilMode];

/** Results of the notification permission that are stored. */
type PermissionResult = 'denied' | 'granted' | 'blocked';

export interface ApplicationState {
  loading: boolean;
  semanticVersion?: string;
  requiredUpdate?: boolean;
  receiveOptionalUpdate?: boolean;
  showInternalError: boolean;
  triggerShowRequestPermissionNoti: boolean;
  openWithAndroidAppState?: string;
  isConnected: boolean;
  /** Empty until the navigator is ready. */
  currentScreen: RouteName | '';
  /** When the newest version was released, in milliseconds since the epoch. */
  releasedTimestamp?: number;
  /** Release time of the optional update that was last skipped, in milliseconds since the epoch. */
  skipUpdateTimestamp?: number;
  isInitDeepLink: boolean;
  maybeLaterRequestPermissionNoti: boolean;
  latestNotificationPermission: PermissionResult;
  lastTimeRequestNoti: string;
  isOpenSignInModal: boolean;
  /** True while the "Still with us?" dialog is shown. */
  isSessionExpired: boolean;
  showWarningBanner: boolean;
  /** On Android, true if fingers can draw as well as the stylus. */
  pencilMode: boolean | IApplePencilMode;
  useStylusAsPen: boolean;
}

interface VersionAnnouncement {
  version: string;
  /** Milliseconds since the epoch. */
  releasedTimestamp: number | string;
  showOptionalUpdate: boolean;
  requiredUpdate: boolean;
}

export const initialState: ApplicationState = {
  loading: false,
  semanticVersion: undefined,
  requiredUpdate: undefined,
  receiveOptionalUpdate: undefined,
  showInternalError: false,
  triggerShowRequestPermissionNoti: false,
  openWithAndroidAppState: undefined,
  isConnected: true,
  currentScreen: '',
  releasedTimestamp: undefined,
  skipUpdateTimestamp: undefined,
  isInitDeepLink: false,
  maybeLaterRequestPermissionNoti: false,
  latestNotificationPermission: 'denied',
  lastTimeRequestNoti: dayjs().format(),
  isOpenSignInModal: false,
  isSessionExpired: false,
  showWarningBanner: false,
  pencilMode: isIOS ? IApplePencilMode.SystemDefault : true,
  useStylusAsPen: false,
};

const appSlice = createAppSlice({
  name: 'app',
  initialState,
  reducers: {
    setLatestNotificationPermission(state, { payload }: PayloadAction<PermissionResult>) {
      state.latestNotificationPermission = payload;
    },
    setShowInternalError(state, { payload }: PayloadAction<boolean>) {
      state.showInternalError = payload;
    },
    setLoadingApp(state, { payload }: PayloadAction<boolean>) {
      state.loading = payload;
    },
    setForceUpdateVersion(state, { payload }: PayloadAction<VersionAnnouncement>) {
      const own = getPackageVersion();
      state.releasedTimestamp = Number(payload.releasedTimestamp);
      const releasedSinceSkip = state.releasedTimestamp > Number(state.skipUpdateTimestamp ?? 0);
      state.semanticVersion = payload.version;
      state.requiredUpdate = payload.requiredUpdate && isForcedUpdate(payload.version, own);
      state.receiveOptionalUpdate =
        payload.showOptionalUpdate && releasedSinceSkip && isOptionalUpdate(payload.version, own);
    },
    setUserSkipReceiveNotifyUpdate(state) {
      // Not the current time: the device's clock may be wrong.
      state.skipUpdateTimestamp = state.releasedTimestamp;
      state.receiveOptionalUpdate = false;
    },
    setMaybeLaterRequestPermissionNoti(state) {
      state.maybeLaterRequestPermissionNoti = true;
      state.triggerShowRequestPermissionNoti = false;
      state.lastTimeRequestNoti = dayjs().format();
    },
    setLastTimeRequestNoti(state, { payload }: PayloadAction<string>) {
      state.lastTimeRequestNoti = payload;
    },
    setTriggerShowRequestPermissionNoti(state, { payload }: PayloadAction<boolean>) {
      state.triggerShowRequestPermissionNoti = payload;
    },
    setCurrentScreen(state, { payload }: PayloadAction<RouteName | ''>) {
      state.currentScreen = payload;
    },
    setOpenWithAndroidAppState(state, { payload }: PayloadAction<string>) {
      state.openWithAndroidAppState = payload;
    },
    changeStatusConnected(state, { payload }: PayloadAction<{ connected: boolean }>) {
      state.isConnected = payload.connected;
    },
    setIsOpenSignInModal(state, { payload }: PayloadAction<boolean>) {
      state.isOpenSignInModal = payload;
    },
    setIsSessionExpired(state, { payload }: PayloadAction<boolean>) {
      state.isSessionExpired = payload;
    },
    setIsInitDeepLink(state, { payload }: PayloadAction<boolean>) {
      state.isInitDeepLink = payload;
    },
    setShowWarningBanner(state, { payload }: PayloadAction<boolean>) {
      state.showWarningBanner = payload;
    },
    setPencilMode(state, { payload }: PayloadAction<boolean | IApplePencilMode>) {
      state.pencilMode = payload;
    },
    setStylusAsPen(state, { payload }: PayloadAction<boolean>) {
      state.useStylusAsPen = payload;
    },
  },
  extraReducers: (builder) => {
    // The notice has no button and covers the app, so it must not outlast the session check that failed.
    builder.addMatcher(isAnyOf(authenticationSuccess, signOut), (state) => {
      state.showInternalError = false;
    });
  },
});

export const {
  setLatestNotificationPermission,
  setShowInternalError,
  setLoadingApp,
  setForceUpdateVersion,
  setUserSkipReceiveNotifyUpdate,
  setMaybeLaterRequestPermissionNoti,
  setLastTimeRequestNoti,
  setTriggerShowRequestPermissionNoti,
  setCurrentScreen,
  setOpenWithAndroidAppState,
  changeStatusConnected,
  setIsOpenSignInModal,
  setIsSessionExpired,
  setIsInitDeepLink,
  setShowWarningBanner,
  setPencilMode,
  setStylusAsPen,
} = appSlice.actions;

export const appReducer = appSlice.reducer;
