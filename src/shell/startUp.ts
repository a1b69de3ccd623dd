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
    if (canGoBack) NavigationService.goBack();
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
