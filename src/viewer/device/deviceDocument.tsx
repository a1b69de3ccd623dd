import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { ToastService } from '@/services/dialogs/toastService';
import { Crashlog } from '@/services/errors/crashlog';
import { isCurrentUser } from '@/services/requests/currentUser';
import { dispatch } from '@/services/storeAccess';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUserId, getIsWorkspaceReady } from '@/state/authentication/authenticationSelectors';
import { DeviceFile, DocumentFilterTypes } from '@/state/document/documentEnums';
import { updateViewerDocument } from '@/state/document/documentSlice';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { Loading } from '@/ui/components/Loading';
import { readUploadDestination } from '@/upload/uploadDestination';
import { UnacceptableFile } from '@/upload/uploadPipeline';
import { findViewState } from '../collaboration/reopen';
import { flowSourceOf } from '../leaveViewer';
import { type DeviceEdits, editsOf } from '../outbox/deviceEdits';
import { type BackgroundUploadRecord, uploadFolder } from '../outbox/pendingUploads';
import { postpone, removeUnopened } from '../outbox/unopenedFiles';
import type { OpenViewer } from '../session/OpenViewer';
import type { ViewerParams } from '../session/openingParams';
import { useViewerDocument } from '../session/useViewerDocument';
import type { ViewerSession } from '../session/ViewerSession';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { startUpload, UPLOAD_FAILED_TEXT } from './backgroundUpload';

/** Copies the file for the upload. If it has edits, the viewer saves it as a PDF, whatever its type. */
async function copyFileForUpload(viewer: OpenViewer, edits: DeviceEdits) {
  const { name = '', mimeType = '', signedUrl } = viewer.document;
  // If the user leaves before the file has loaded, edits of an earlier app session are only sent after the upload.
  const saved = edits.isEmpty || !viewer.hasLoaded ? undefined : await viewer.current?.saveDocument();
  const source = saved || signedUrl;
  if (!source) throw new Error('No file');
  const file = saved
    ? { name: `${getNameWithoutTypeFile(name)}.pdf`, type: 'application/pdf' }
    : { name, type: mimeType };
  const uri = `${uploadFolder}${randomId()}.${convertMimeTypeToLowerCase(file.type)}`;
  await fileStore.copy(source, uri);
  return { ...file, uri, size: await fileStore.size(uri) };
}

function trackFailure(params: ViewerParams, toastMsg: string) {
  void TrackingEvent.logEvent(TRACKING_EVENT.OWL_SHOW_TOAST, {
    toastName: 'uploadUnsuccessful',
    toastPurpose: 'Notify users that document is unsuccessfully uploaded to Tavix',
    toastMsg,
    flow: flowSourceOf(params),
  });
}

/** Uploads the open file to the user's personal documents, then opens the new document in its place. */
async function saveToService({ hasEnded, params, viewer }: ViewerSession, setBlocked: (isBlocked: boolean) => void) {
  const edits = editsOf(viewer);
  const isStillOpen = () => NavigationService.isOpen(viewer.screen);
  const { signedUrl = '' } = viewer.document;
  // Read the destination now. By the time the file is written, another user may be signed in.
  const destination = readUploadDestination();
  const { record: waiting } = edits;
  // A file opened without an account belongs to the next user who signs in. Other files stay with their owner, who may
  // have been signed out while the file was open.
  const ownerId = waiting?.ownerId ?? viewer.openedBy;
  if (ownerId && !isCurrentUser(ownerId)) {
    NavigationService.reset(RouteName.HOME);
    return;
  }
  let viewState: ReturnType<typeof findViewState> | undefined;
  try {
    const record: BackgroundUploadRecord = waiting ?? {
      ...(await copyFileForUpload(viewer, edits)),
      ...destination,
      id: randomId(),
      currentDocType: DocumentFilterTypes.MyDocument,
      folderId: undefined,
      teamId: undefined,
      isNotify: false,
      isShareExtension: true,
      password: viewer.password.get(),
    };
    const document = await startUpload(record, edits, hasEnded, {
      onStored: () => removeUnopened(signedUrl),
      beforeReplay() {
        if (!isStillOpen()) return;
        setBlocked(true);
        viewState = findViewState(viewer);
      },
      onFailure: (message) => trackFailure(params, message),
    });
    if (!document) return;
    const initialViewState = await viewState;
    if (isStillOpen()) {
      NavigationService.replace(viewer.screen, RouteName.DOCUMENT_LOADING, {
        documentId: document._id,
        defaultPassword: viewer.password.get(),
        fromShareExtension: params.fromShareExtension,
        initialViewState,
      });
    }
    if (signedUrl?.startsWith(fileStore.documentDirectory)) await discardFile(signedUrl);
  } catch (error) {
    Crashlog.reportError(error);
    if (!(error instanceof UnacceptableFile)) {
      ToastService.error({ msg: UPLOAD_FAILED_TEXT });
      trackFailure(params, UPLOAD_FAILED_TEXT);
    }
    // The file stays open as a local one.
    if (isStillOpen()) dispatch(updateViewerDocument({ viewerId: viewer.id, service: DeviceFile.REFUSED }));
  } finally {
    setBlocked(false);
  }
}

function DeviceDocument({ session }: { session: ViewerSession }) {
  const isOnDevice = useViewerDocument(session.viewer).service === DeviceFile.OPEN;
  const userId = useAppSelector(getCurrentUserId);
  const hasWorkspace = useAppSelector(getIsWorkspaceReady);
  const navigation = useNavigation();
  const [isBlocked, setBlocked] = useState(false);
  useEffect(() => {
    // Without an account, leaving the file discards it.
    if (!userId) return navigation.addListener('beforeRemove', () => removeUnopened(session.viewer.document.signedUrl));
    if (!isOnDevice) return;
    if (!hasWorkspace) {
      return navigation.addListener('beforeRemove', () => {
        if (!postpone(session.viewer.document.signedUrl ?? '', userId)) return;
        ToastService.info({ msg: 'The file is kept on this device and will be uploaded later.' });
      });
    }
    const save = () => {
      stop();
      void saveToService(session, setBlocked);
    };
    // The viewer can't save a file before it has loaded. If the user leaves earlier, the original is uploaded.
    const timer = setInterval(() => session.annotations.areImported && save(), 500);
    const stopListening = navigation.addListener('beforeRemove', save);
    const stop = () => {
      clearInterval(timer);
      stopListening();
    };
    return stop;
  }, [isOnDevice, hasWorkspace, userId, session, navigation]);
  // Blocks only the document. The app-wide loading overlay would also block a screen that covers it.
  return isBlocked && <Loading useModalWrapper />;
}

/** Uploads a file that was opened with the app. Its edits are buffered until a user is signed in. */
export const deviceDocument: CreateViewerFeature = (session) => ({ overlay: <DeviceDocument session={session} /> });
