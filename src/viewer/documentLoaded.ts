import { afterInteractions } from '@/platform/basics/afterInteractions';
import { dispatch, getState } from '@/services/storeAccess';
import { DeviceFile, isOnDevice } from '@/state/document/documentEnums';
import { updateViewerDocument } from '@/state/document/documentSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { importFirstAnnotations } from './annotations/annotationImport';
import { refreshDocument } from './collaboration/accessChanges';
import { applyMissedPageChanges } from './collaboration/pageChanges';
import { subscribeToRoom } from './collaboration/remoteChanges';
import { reopenDocument } from './collaboration/reopen';
import { completeAnnotations, reimportAnnotations } from './collaboration/syncAfterReconnect';
import { openThread, selectAnnotation } from './comments/commentThreads';
import { moveFileDrafts, resumeDrafts } from './comments/newComment';
import { toAnnotationItems } from './outbox/bufferedEdits';
import { editsOf } from './outbox/deviceEdits';
import { confirmLoaded } from './outbox/unopenedFiles';
import type { SharedAnnotations } from './session/SharedAnnotations';
import type { ViewerSession } from './session/ViewerSession';
import type { CreateViewerFeature } from './session/viewerFeature';
import { trackingEventLoaded } from './viewerTracking';

/** Resumes the redaction mode if a reload interrupted it. */
function restoreRedactionMode({ params, viewer }: ViewerSession) {
  const wasInterrupted = LocalStorageService.getBoolean(StorageKey.isRedactionMode);
  LocalStorageService.removeRedactionMode();
  // Without access, the reload fails, and the user goes on to another document.
  if (!wasInterrupted || !params.initialViewState) return;
  const { userSignatureSignedUrls } = getState().authentication;
  void viewer.current?.setIsRedactionMode(true);
  void viewer.current?.setIsAlreadyGotListUserSignatures(userSignatureSignedUrls.length > 0);
}

/** Opens the annotation that a notification or link refers to, and its thread. */
async function showRequestedAnnotation({ comments, params, viewer }: ViewerSession) {
  const { defaultAnnotationId: id, parentId } = params;
  if (!id) return;
  const root = await openThread(viewer, comments, { id, parentId });
  if (root?.pageNumber !== undefined) await selectAnnotation(viewer, root.annotationId, root.pageNumber);
}

/** Imports the changes in a local file, which only this device has. There are some if the app or the viewer was killed. */
async function importDeviceEdits(annotations: SharedAnnotations) {
  const { viewer } = annotations;
  const newAnnotations = toAnnotationItems(editsOf(viewer).all());
  dispatch(updateViewerDocument({ viewerId: viewer.id, newAnnotations }));
  viewer.mergeComments(newAnnotations);
  await importFirstAnnotations(annotations);
}

/** Called when the first page is displayed. Imports the annotations, then applies remote changes. */
export function onDocumentLoaded(session: ViewerSession) {
  const { annotations, pages, params, viewer } = session;
  const { _id: documentId = '', service, signedUrl = '' } = viewer.document;
  viewer.hasLoaded = true;
  // A page that the system has ended can't report that it has finished.
  viewer.setBusy(false);
  const isLocal = isOnDevice({ service });
  if (annotations.areImported) {
    // After a restart, the viewer shows the file without later page changes.
    if (pages.changes.length > 0) void reopenDocument(viewer);
    else afterInteractions(() => (isLocal ? importDeviceEdits : reimportAnnotations)(annotations));
    return;
  }
  const isComplete = subscribeToRoom(session);
  afterInteractions(async () => {
    restoreRedactionMode(session);
    await (isLocal ? importDeviceEdits : importFirstAnnotations)(annotations);
    annotations.areImported = true;
    if (service === DeviceFile.OPEN) confirmLoaded(signedUrl);
    pages.startQueue();
    await applyMissedPageChanges(pages);
    if (documentId && !isComplete) {
      void completeAnnotations(annotations);
      void refreshDocument(session);
    }
    await showRequestedAnnotation(session);
    moveFileDrafts(params.fromShareExtension ? documentId : undefined);
    await resumeDrafts(session);
  });
  if (service !== DeviceFile.REFUSED) void trackingEventLoaded(viewer, params);
}

export const documentLoaded: CreateViewerFeature = (session) => ({
  eventHandlers: {
    onDocumentLoaded: () => onDocumentLoaded(session),
    onDismissLoading: ({ onDismissLoadingStatus }) => session.viewer.setBusy(!onDismissLoadingStatus),
  },
});
