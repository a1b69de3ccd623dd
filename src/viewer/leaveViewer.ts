import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { stopAllLoading } from '@/services/requests/loading';
import { dispatch, isSignedIn } from '@/services/storeAccess';
import {
  ELEMENT_NAME_CLICK,
  ELEMENT_PURPOSE_CLICK,
  FlowSource,
  TAG_NAME_CLICK,
} from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setLoadingApp } from '@/state/app/appSlice';
import { DeviceFile, isOnDevice } from '@/state/document/documentEnums';
import { setEventId } from '@/state/documentUpload/documentUploadSlice';
import { LocalStorageService } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ImageAssets } from '@/ui/images/imageAssets';
import { editsOf } from './outbox/deviceEdits';
import type { ViewerParams } from './session/openingParams';
import type { ViewerSession } from './session/ViewerSession';
import type { CreateViewerFeature } from './session/viewerFeature';
import { QueueService, QueueTaskTag } from './stamps/queueService';

/** Closes the viewer. The user's own images are still uploaded. */
function leaveViewer(session: ViewerSession) {
  LocalStorageService.removeRedactionMode();
  Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.PRESSING_BACK_EXIT_VIEWER, eventInfo: '' });
  QueueService.defaultInstance.removeTasksWithTag(QueueTaskTag.VIEWER);
  if (!session.decideLeaving(true)) {
    if (NavigationService.canGoBack()) NavigationService.goBack(session.viewer.screen);
    else NavigationService.reset(isSignedIn() ? RouteName.HOME : RouteName.SIGN_IN);
  }
  stopAllLoading(setLoadingApp);
}

export const flowSourceOf = (params: ViewerParams) =>
  params.fromShareExtension ? FlowSource.OPEN_WITH_TAVIX : FlowSource.DIRECT;

function trackChoice(params: ViewerParams, elementName: string, elementValue: string) {
  void TrackingEvent.logEventClick({
    elementName,
    elementPurpose: ELEMENT_PURPOSE_CLICK.CHANGE_NOT_SAVED,
    tagName: TAG_NAME_CLICK.BUTTON,
    elementValue,
    flow: flowSourceOf(params),
  });
}

/** Without an account, a local file and the changes in it would be lost. */
function promptToSignIn(session: ViewerSession) {
  const { params, signIn, viewer } = session;
  const { signedUrl } = viewer.document;
  return ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Changes not saved',
    content: 'Please sign in to save your document changes.',
    labelButtonYes: 'Sign in',
    onPressYes() {
      signIn.open();
      trackChoice(params, ELEMENT_NAME_CLICK.SIGN_IN, 'Sign in');
    },
    labelButtonNo: 'Discard changes',
    onPressNo() {
      trackChoice(params, ELEMENT_NAME_CLICK.DISCARD_CHANGES, 'Discard changes');
      dispatch(setEventId(''));
      leaveViewer(session);
      if (signedUrl?.startsWith(fileStore.documentDirectory)) discardFile(signedUrl);
    },
  });
}

async function promptBeforeLeaving(session: ViewerSession) {
  const isKept = !!editsOf(session.viewer).record;
  if (!isSignedIn() && session.viewer.document.service === DeviceFile.OPEN && !isKept) return promptToSignIn(session);
  const isFileRefused = isOnDevice(session.viewer.document) && editsOf(session.viewer).wouldBeLost;
  if (session.driveCopy.isFinishing) return;
  if (!isFileRefused) {
    if (!session.driveCopy.isBehind) return leaveViewer(session);
    const isDone = await session.driveCopy.finish();
    if (!session.viewer.current) return;
    if (isDone) return leaveViewer(session);
  }
  return ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Changes not saved',
    content: isFileRefused
      ? 'This file could not be uploaded. What you changed in it will be lost.'
      : 'Changes you made may not be saved to Google Drive.',
    labelButtonYes: 'Leave page',
    onPressYes: () => leaveViewer(session),
    labelButtonNo: 'Cancel',
  });
}

/** Closes the viewer, but prompts the user first if changes would be lost. */
export async function confirmLeaving(session: ViewerSession) {
  const answer = await promptBeforeLeaving(session).catch(() => 'declined');
  // Without an answer, the viewer closes, or waits for its file in the cloud drive.
  if (answer) session.decideLeaving(false);
}

/**
 * Once loaded, the viewer itself handles the button, and prompts the user about unapplied changes. Returns a promise
 * that resolves when it has done so.
 */
export function pressBackButton(session: ViewerSession) {
  if (session.viewer.hasLoaded) return session.viewer.current?.handleBackButton();
  void confirmLeaving(session);
}

/** A viewer page that takes longer to react to the back button is stuck. */
const REACTION_TIMEOUT_MS = 10_000;

/** Prompts like the back button. Resolves to true if the viewer may be closed. */
export function mayLeave(session: ViewerSession) {
  const isLeaving = session.waitForLeaving();
  const reaction = pressBackButton(session);
  if (reaction) {
    const timer = setTimeout(() => void confirmLeaving(session), REACTION_TIMEOUT_MS);
    const stopWaiting = () => clearTimeout(timer);
    reaction.then(stopWaiting, () => {});
    void isLeaving.then(stopWaiting);
  }
  return isLeaving;
}

export const leaving: CreateViewerFeature = (session) => ({
  eventHandlers: { onLeadingNavButtonPressed: () => void confirmLeaving(session) },
});
