import { createFieldSelector } from '../createDeepEqualSelector';
import { NavigationService } from '../navigation/navigationService';

export const getAppLoadingState = createFieldSelector((state) => state.app.loading);
export const getRequiredUpdateState = createFieldSelector((state) => state.app.requiredUpdate);
export const getShowInternalErrorState = createFieldSelector((state) => state.app.showInternalError);
export const getMaybeLaterRequestPermissionNotiState = createFieldSelector(
  (state) => state.app.maybeLaterRequestPermissionNoti,
);
export const getLatestNotificationPermission = createFieldSelector((state) => state.app.latestNotificationPermission);
export const getSemanticVersionState = createFieldSelector((state) => state.app.semanticVersion);
export const getReceiveOptionalUpdateState = createFieldSelector((state) => state.app.receiveOptionalUpdate);
export const getTriggerShowRequestPermissionNoti = createFieldSelector(
  (state) => state.app.triggerShowRequestPermissionNoti,
);
/** The navigator's current route. Selectors run on every state change, and every route change causes one. */
export const getCurrentScreenState = createFieldSelector(() => NavigationService.getCurrentRouteName());
export const getIsConnectInternet = createFieldSelector((state) => state.app.isConnected);
export const getIsOpenSignInModal = createFieldSelector((state) => state.app.isOpenSignInModal);
export const getIsSessionExpired = createFieldSelector((state) => state.app.isSessionExpired);
export const getIsInitDeepLink = createFieldSelector((state) => state.app.isInitDeepLink);
export const getShowWarningBanner = createFieldSelector((state) => state.app.showWarningBanner);
export const getPencilMode = createFieldSelector((state) => state.app.pencilMode);
export const getStylusAsPen = createFieldSelector((state) => state.app.useStylusAsPen);
