import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { discardFile } from '@/platform/discardFile';
import { fileStore } from '@/platform/fileStore';
import { randomId } from '@/platform/randomId';
import { Crashlog } from '@/services/crashlog';
import { ToastService } from '@/services/dialogs/toastService';
import { getNameWithoutTypeFile } from '@/services/fileNames';
import { currentUserId, isCurrentUser } from '@/services/requests/currentUser';
import { startLoading } from '@/services/requests/loading';
import { dispatch } from '@/services/storeAccess';
import { TRACKING_EVENT } from '@/services/trackingConstants';
import { TrackingEvent } from '@/services/trackingEvent';
import { setLoadingApp } from '@/state/app/appSlice';
import { getCurrentUserId, getIsWorkspaceReady } from '@/state/authentication/authenticationSelectors';
import { DeviceFile, DocumentFilterTypes } from '@/state/document/documentEnums';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { setDocumentDetail } from '@/state/document/documentSlice';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { readUploadDestination } from '@/upload/uploadDestination';
import { UnacceptableFile } from '@/upload/uploadPipeline';
import { findViewState } from '../collaboration/reopen';
import { flowSourceOf } from '../leaveViewer';
import { currentEdits, type DeviceEdits, startEdits } from '../outbox/deviceEdits';
import { type BackgroundUploadRecord, uploadFolder } from '../outbox/pendingUploads';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';
import { startUpload, UPLOAD_FAILED_TEXT } from './backgroundUpload';

/** The file as it is now: with what was drawn in it, it is a PDF, whatever it was before. */
async function copyFileForUpload({ viewer }: ViewerSession, edits: DeviceEdits) {
  const { name = '', mimeType = '', signedUrl } = openedDocument();
  const saved = edits.isEmpty ? undefined : await viewer.current?.saveDocument();
  const source = saved || signedUrl;
  if (!source) throw new Error('No file');
  const file = saved
    ? { name: `${getNameWithoutTypeFile(name)}.pdf`, type: 'application/pdf' }
    : { name, type: mimeType };
  const uri = `${uploadFolder}${randomId()}.${convertMimeTypeToLowerCase(file.type)}`;
  await fileStore.copy(source, uri);
  return { ...file, uri, size: await fileStore.size(uri) };
}

function trackFailure(session: ViewerSession, toastMsg: string) {
  void TrackingEvent.logEvent(TRACKING_EVENT.OWL_SHOW_TOAST, {
    toastName: 'uploadUnsuccessful',
    toastPurpose: 'Notify users that document is unsuccessfully uploaded to Tavix',
    toastMsg,
    flow: flowSourceOf(session),
  });
}

/** Makes a document of the service of the open file, in the person's own documents, and goes on in that one. */
async function saveToService(session: ViewerSession, openedBy: string) {
  const edits = currentEdits();
  const screen = NavigationService.getCurrentRoute();
  const isStillOpen = () => screen && (NavigationService.getCurrentRoute() || undefined)?.key === screen.key;
  const { signedUrl = '' } = openedDocument();
  // By the time the file is written, somebody else may be signed in.
  const destination = readUploadDestination();
  const { record: waiting } = edits;
  const ownerId = waiting?.ownerId ?? openedBy;
  // Its owner was signed out over it.
  if (ownerId && !isCurrentUser(ownerId)) {
    NavigationService.reset(RouteName.HOME);
    return;
  }
  let stopLoading = () => {};
  let place: ReturnType<typeof findViewState> | undefined;
  try {
    const record: BackgroundUploadRecord = waiting ?? {
      ...(await copyFileForUpload(session, edits)),
      ...destination,
      id: randomId(),
      currentDocType: DocumentFilterTypes.MyDocument,
      folderId: undefined,
      teamId: undefined,
      isNotify: false,
      isShareExtension: true,
      password: session.password.get(),
      startedAt: Date.now(),
    };
    const document = await startUpload(record, edits, session.hasEnded, {
      beforeReplay() {
        if (!isStillOpen()) return;
        stopLoading = startLoading(setLoadingApp);
        place = findViewState(session);
      },
      onFailure: (message) => trackFailure(session, message),
    });
    if (!document) return;
    const initialViewState = await place;
    if (isStillOpen()) {
      NavigationService.replace(RouteName.DOCUMENT_LOADING, {
        documentId: document._id,
        defaultPassword: session.password.get(),
        fromShareExtension: session.params.fromShareExtension,
        initialViewState,
      });
    }
    if (signedUrl?.startsWith(fileStore.documentDirectory)) await discardFile(signedUrl);
  } catch (error) {
    Crashlog.reportError(error);
    if (!(error instanceof UnacceptableFile)) {
      ToastService.error({ msg: UPLOAD_FAILED_TEXT });
      trackFailure(session, UPLOAD_FAILED_TEXT);
    }
    // It stays open, as a file that only this device has.
    if (isStillOpen()) dispatch(setDocumentDetail({ ...openedDocument(), service: DeviceFile.REFUSED }));
  } finally {
    stopLoading();
  }
}

function DeviceDocument({ session }: { session: ViewerSession }) {
  const isOnDevice = useAppSelector(getDocumentDetailState).service === DeviceFile.OPEN;
  const userId = useAppSelector(getCurrentUserId);
  const hasWorkspace = useAppSelector(getIsWorkspaceReady);
  // Whoever signs in takes a visitor's file, and nobody else's.
  const [openedBy] = useState(currentUserId);
  const isDue = isOnDevice && !!userId && hasWorkspace;
  const navigation = useNavigation();
  useEffect(() => {
    if (!isDue) return;
    const save = () => {
      stop();
      void saveToService(session, openedBy);
    };
    // The viewer can only give a file that it has read. Who leaves before that has shared the file all the same.
    const timer = setInterval(() => session.pageCount > 0 && save(), 500);
    const stopListening = navigation.addListener('beforeRemove', save);
    const stop = () => {
      clearInterval(timer);
      stopListening();
    };
    return stop;
  }, [isDue, session, openedBy, navigation]);
  return null;
}

/** A file that was opened with the app: its edits wait here until somebody is signed in, then it becomes a document. */
export const deviceDocument: CreateViewerFeature = () => {
  startEdits();
  return { Overlay: DeviceDocument };
};
