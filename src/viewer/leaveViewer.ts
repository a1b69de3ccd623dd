import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import { resetLoadingSyncSignature } from '@/state/authentication/authenticationSlice';
import { LocalStorageService } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ImageAssets } from '@/ui/images/imageAssets';
import { QueueService, QueueTaskTag } from './stamps/queueService';
import { isSignedIn, type ViewerSession } from './ViewerSession';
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

/** Asks first where something would be lost. */
export function askToLeave(session: ViewerSession) {
  if (!session.isSyncing()) return leaveViewer();
  ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Changes not saved',
    content: 'Changes you made may not be saved to Google Drive.',
    labelButtonYes: 'Leave page',
    onPressYes: leaveViewer,
    labelButtonNo: 'Cancel',
  });
}

export const leaving: CreateViewerFeature = (session) => ({
  answers: { onLeadingNavButtonPressed: () => askToLeave(session) },
});
