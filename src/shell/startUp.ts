import { LogBox } from 'react-native';
import { enableScreens } from 'react-native-screens';
import { addBackHandler } from '@/platform/backKey';
import { incomingLinks } from '@/platform/incomingLinks';
import { orientation } from '@/platform/orientation';
import { isBrowser, isIOS, isTablet } from '@/platform/platformInfo';
import { randomId } from '@/platform/randomId';
import { splashScreen } from '@/platform/splashScreen';
import { emptyTemporaryFolder } from '@/platform/temporaryFolder';
import { Crashlog, Crashlytics, Sentry } from '@/services/crashlog';
import { LogRocketService } from '@/services/sessionReplay';
import { getState } from '@/services/storeAccess';
import { NavigationService } from '@/state/navigation/navigationService';
import { deleteOrphanedFiles } from '@/viewer/device/pendingUploads';
import { setUpXfdfToolkit } from '@/xfdf/xfdfToolkitSetup';
import { DevelopmentPage } from './developmentPages';

/** For each window that Android gives the app. */
export async function setUpOrientation() {
  if (isIOS) await orientation.allowAllButUpsideDown();
  // Last, since an iPhone gets both.
  if (!isTablet()) await orientation.lockUpright();
}

/** A phone's navigator follows the back key by itself. First of all handlers, so asked after dialogs and screens. */
const handleBrowserBack = () =>
  addBackHandler(() => {
    const canGoBack = NavigationService.canGoBack();
    if (canGoBack) NavigationService.goBack();
    return canGoBack;
  });

/** Once for each run, before the first drawing. */
export function startUp() {
  splashScreen.keep();
  // Every screen is an ordinary view: a covered one stays as it is.
  enableScreens(false);
  LogBox.ignoreAllLogs();

  LogRocketService.init();
  LogRocketService.identify({});
  Sentry.initSentry();
  Crashlytics.initUser();
  console.log = () => {};

  // First, since the Back layer repeats the page's address in the history.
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
