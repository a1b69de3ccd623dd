import { afterInteractions } from '@/platform/afterInteractions';
import { getState } from '@/services/storeAccess';
import { DeviceFile } from '@/state/document/documentEnums';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { Config } from '@/viewer-bridge/document-view/Config';
import { importAnnotationItems, importFirstAnnotations } from './annotationImport';
import { catchUp, importAgain } from './catchUp';
import { deliverWaitingChanges } from './changeDelivery';
import { listenToCollaborators, listenToMerges } from './collaboration';
import { openCommentInCommentList, selectAnnotation } from './commentThreads';
import { takeEarlyChanges } from './documentRoom';
import { offerUnfinishedWriting } from './newComment';
import { openedDocument, type ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import { trackingEventLoaded } from './viewerTracking';

/** After a reload that came while somebody was redacting, the viewer goes on where it was. */
function restoreRedactionMode({ viewer }: ViewerSession) {
  if (!LocalStorageService.getBoolean(StorageKey.isRedactionMode)) return;
  LocalStorageService.removeRedactionMode();
  const { userSignatureSignedUrls } = getState().authentication;
  void viewer.current?.setIsRedactionMode(true);
  void viewer.current?.setIsAlreadyGotListUserSignatures(userSignatureSignedUrls.length > 0);
}

async function countPages(session: ViewerSession, documentId: string) {
  const pageCount = await session.viewer.current?.getPageCount();
  if (!pageCount) return;
  session.pageCount = pageCount;
  session.passwordQuestion = 'none';
  listenToMerges(session, documentId);
}

/** A notification or a link has led to one annotation: shows it, and what was said about it. */
async function showAskedAnnotation(session: ViewerSession) {
  const { defaultAnnotationId: id, parentId } = session.params;
  if (!id) return;
  const pressed = { annotationMenu: Config.AnnotationMenu.note, annotations: [{ id, parentId }] };
  const root = await openCommentInCommentList(session, pressed);
  if (root?.pageNumber !== undefined) await selectAnnotation(session, root.annotationId, root.pageNumber);
}

/** The first page is on the screen: now come the annotations, and whatever others do from here on. */
export function onDocumentLoaded(session: ViewerSession) {
  const { _id: documentId = '', service } = openedDocument();
  // Without a count only the notice of merged files is missing.
  const counted = countPages(session, documentId).catch(() => {});
  afterInteractions(async () => {
    restoreRedactionMode(session);
    if (session.hasFirstImport) return importAgain(session, documentId);
    await importFirstAnnotations(session);
    session.hasFirstImport = true;
    const unsent = deliverWaitingChanges(documentId);
    if (unsent.length > 0) await importAnnotationItems(session, unsent);
    const { changes, areComplete } = takeEarlyChanges(documentId);
    if (changes.length > 0) await importAnnotationItems(session, changes);
    if (!areComplete) await catchUp(session, documentId);
    await counted;
    await showAskedAnnotation(session);
    await offerUnfinishedWriting(session, documentId);
  });
  listenToCollaborators(session, documentId);
  if (service !== DeviceFile.REFUSED) void trackingEventLoaded(session.viewer.current, session.params);
}

export const documentLoaded: CreateViewerFeature = (session) => ({
  answers: {
    onDocumentLoaded: () => onDocumentLoaded(session),
    onDismissLoading: ({ onDismissLoadingStatus }) => session.setBusy(!onDismissLoadingStatus),
  },
});
