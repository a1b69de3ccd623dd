import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import { resetLoadingSyncSignature } from '@/state/authentication/authenticationSlice';
import { LocalStorageService } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { QueueService, QueueTaskTag } from './stamps/queueService';
import { isSignedIn } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

/** The viewer's own way out. The user's pictures that are still on their way arrive all the same. */
export function leaveViewer() {
  LocalStorageService.removeRedactionMode();
  Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.PRESSING_BACK_EXIT_VIEWER, eventInfo: '' });
  QueueService.defaultInstance.removeTasksWithTag(QueueTaskTag.VIEWER);
  if (NavigationService.canGoBack()) NavigationService.goBack();
  else NavigationService.reset(isSignedIn() ? RouteName.HOME : RouteName.SIGN_IN);
  dispatch(setLoadingApp(false));
  dispatch(resetLoadingSyncSignature());
}

export const leaving: CreateViewerFeature = () => ({ answers: { onLeadingNavButtonPressed: leaveViewer } });
