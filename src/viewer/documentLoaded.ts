import { afterInteractions } from '@/platform/afterInteractions';
import { getState } from '@/services/storeAccess';
import { DeviceFile } from '@/state/document/documentEnums';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { Config } from '@/viewer-bridge/document-view/Config';
import { importFirstAnnotations } from './annotations/annotationImport';
import { detectMissedAccessChange } from './collaboration/accessChanges';
import { applyMissedPageChanges } from './collaboration/pageChanges';
import { subscribeToRoom } from './collaboration/remoteChanges';
import { reopenDocument } from './collaboration/reopen';
import { importMissedAnnotations, reimportAnnotations } from './collaboration/syncAfterReconnect';
import { openCommentInCommentList, selectAnnotation } from './comments/commentThreads';
import { resumeDrafts } from './comments/newComment';
import { openedDocument } from './openedDocument';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import { trackingEventLoaded } from './viewerTracking';

/** Resumes the redaction mode if a reload interrupted it. */
function restoreRedactionMode({ viewer }: ViewerSession) {
  if (!LocalStorageService.getBoolean(StorageKey.isRedactionMode)) return;
  LocalStorageService.removeRedactionMode();
  const { userSignatureSignedUrls } = getState().authentication;
  void viewer.current?.setIsRedactionMode(true);
  void viewer.current?.setIsAlreadyGotListUserSignatures(userSignatureSignedUrls.length > 0);
}

async function countPages(session: ViewerSession) {
  const pageCount = await session.viewer.current?.getPageCount();
  if (!pageCount) return;
  session.pageCount = pageCount;
  session.passwordPrompt = 'none';
}

/** Opens the annotation that a notification or link refers to, and its thread. */
async function showRequestedAnnotation(session: ViewerSession) {
  const { defaultAnnotationId: id, parentId } = session.params;
  if (!id) return;
  const pressed = { annotationMenu: Config.AnnotationMenu.note, annotations: [{ id, parentId }] };
  const root = await openCommentInCommentList(session, pressed);
  if (root?.pageNumber !== undefined) await selectAnnotation(session, root.annotationId, root.pageNumber);
}

/** Called when the first page is displayed. Imports the annotations, then applies remote changes. */
export function onDocumentLoaded(session: ViewerSession) {
  const { _id: documentId = '', service } = openedDocument();
  const counted = countPages(session).catch(() => {});
  if (session.hasImportedAnnotations) {
    // After a restart, the viewer shows the file without later page changes.
    if (session.pages.changes.length > 0) void reopenDocument(session);
    else afterInteractions(() => reimportAnnotations(session, documentId));
    return;
  }
  const isComplete = subscribeToRoom(session, documentId);
  afterInteractions(async () => {
    restoreRedactionMode(session);
    await importFirstAnnotations(session);
    session.hasImportedAnnotations = true;
    session.startQueue();
    await applyMissedPageChanges(session, documentId);
    if (documentId && !isComplete) {
      void importMissedAnnotations(session, documentId);
      void detectMissedAccessChange(session, documentId);
    }
    await counted;
    await showRequestedAnnotation(session);
    await resumeDrafts(session, documentId);
  });
  if (service !== DeviceFile.REFUSED) void trackingEventLoaded(session.viewer.current, session.params);
}

export const documentLoaded: CreateViewerFeature = (session) => ({
  eventHandlers: {
    onDocumentLoaded: () => onDocumentLoaded(session),
    onDismissLoading: ({ onDismissLoadingStatus }) => session.setBusy(!onDismissLoadingStatus),
  },
});
