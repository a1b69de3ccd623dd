import { LogBox } from 'react-native';
import { enableScreens } from 'react-native-screens';
import { incomingLinks } from '@/platform/arrivals/incomingLinks';
import { randomId } from '@/platform/basics/randomId';
import { emptyTemporaryFolder } from '@/platform/files/temporaryFolder';
import { isBrowser, isIOS, isTablet } from '@/platform/platformInfo';
import { addBackHandler } from '@/platform/screen/backKey';
import { orientation } from '@/platform/screen/orientation';
import { splashScreen } from '@/platform/screen/splashScreen';
import { Crashlog, Crashlytics, Sentry } from '@/services/errors/crashlog';
import { getState } from '@/services/storeAccess';
import { LogRocketService } from '@/services/tracking/sessionReplay';
import { NavigationService } from '@/state/navigation/navigationService';
import { deleteOrphanedFiles } from '@/viewer/outbox/pendingUploads';
import { setUpXfdfToolkit } from '@/xfdf/xfdfToolkitSetup';
import { DevelopmentPage } from './developmentPages';

/** Call this for each activity that Android creates for the app. */
export async function setUpOrientation() {
  if (isIOS) await orientation.allowAllButUpsideDown();
  // Last, because both apply to iPhones.
  if (!isTablet()) await orientation.lockUpright();
}

/**
 * On phones, the navigator handles the Back key itself. Register this handler first, so that dialogs and screens come
 * before it.
 */
const handleBrowserBack = () =>
  addBackHandler(() => {
    const canGoBack = NavigationService.canGoBack();
    if (canGoBack) NavigationService.goBack(NavigationService.currentScreen());
    return canGoBack;
  });

/** Call this once, before the first render. */
export function startUp() {
  splashScreen.keep();
  // Render screens as ordinary views, which stay as they are while another screen covers them.
  enableScreens(false);
  LogBox.ignoreAllLogs();

  LogRocketService.init();
  LogRocketService.identify({});
  Sentry.initSentry();
  Crashlytics.initUser();
  console.log = () => {};

  // Read the launch link first, which removes it from the URL. The Back handler copies the URL to a new history entry.
  if (!DevelopmentPage) void incomingLinks.getLaunchLink();
  if (isBrowser) handleBrowserBack();
  emptyTemporaryFolder().catch(() => {});
  deleteOrphanedFiles().catch(() => {});
  setUpXfdfToolkit({
    getCurrentEmail: () => getState().authentication.currentUser.email,
    reportError: Crashlog.reportError,
    randomId,
  });
}
