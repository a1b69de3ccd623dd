import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { ToastService } from '@/services/dialogs/toastService';
import { MANIPULATION_TYPE, SocketEvent } from '@/services/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { takeStoredFile } from '@/state/document/documentSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { viewerRoad } from '@/viewer-bridge/viewerRoad';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import { isFieldCommand } from '@/xfdf/commandReading';
import { waitingSteps } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { importAnnotationItems } from './annotationImport';
import { deliverChange, isLasting, isOnItsWay, openPageSteps, takeOvertaken } from './changeDelivery';
import { applyManipulationStepToComments, type ManipulationChangedPayload, placesAfter, withPage } from './pageSteps';
import { openedDocument, type ViewerSession } from './ViewerSession';

/** Two changes count as made at once when they cross on their way. */
const CROSSING_MS = 5000;

function holdsAgainst(own: XfdfCommand, incoming: XfdfCommand) {
  if (PDFCore.isDeleteXfdfCommand(incoming)) return false;
  if (PDFCore.isDeleteXfdfCommand(own)) return PDFCore.getActionFromXfdf(incoming) === AnnotationEvent.MODIFY;
  return PDFCore.holdsOver(own, incoming);
}

/** Both sides of a crossing keep the same change, since neither hears again of its own. */
function isOverruled(session: ViewerSession, { annotationId, xfdf }: AnnotationItem) {
  // Values carry no date: the last that reaches the service holds, and what is still on its way comes after this one.
  if (isFieldCommand(xfdf)) return isOnItsWay(annotationId);
  const last = session.lastChange(annotationId);
  return !!last?.isOwn && Date.now() - last.at < CROSSING_MS && holdsAgainst(last.xfdf, xfdf);
}

export function offerUpdatedFile(session: ViewerSession) {
  session.isOutdated = true;
  LocalStorageService.save(StorageKey.isRedactionMode, true);
  Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.RELOAD_DOCUMENT_VIEW_EVENT_REDACTION, eventInfo: '' });
  void session.viewer.current?.onShowReloadDocumentNotice();
  ModalReloadViewerService.open('This file has been updated.\nReload to view the latest version.');
}

/** The service takes what it gets after the step for changes of the pages as they are since then. */
function correctOvertaken(session: ViewerSession, step: ManipulationChangedPayload) {
  const overtaken = takeOvertaken(step.roomId);
  const latest = new Map(overtaken.filter(isLasting).map((change) => [change.annotationId, change]));
  for (const { changeId: _, comment: __, ...change } of latest.values()) {
    const { annotationId, xfdf: sent } = change;
    const xfdf = withPage(sent, placesAfter(step)) ?? PDFCore.generateDeleteXfdfCommand(sent, annotationId);
    if (xfdf === sent) continue;
    const { DELETE, MODIFY } = AnnotationEvent;
    session.noticeChange(annotationId, xfdf, true);
    deliverChange({ ...change, xfdf, annotationAction: PDFCore.isDeleteXfdfCommand(xfdf) ? DELETE : MODIFY });
  }
  // Two steps that crossed leave other pages here than with the service.
  if (!overtaken.every(isLasting)) offerUpdatedFile(session);
}

/** A bookmark that is being named goes where its page goes. */
function repagePagesToName({ pagesToName }: ViewerSession, step: ManipulationChangedPayload) {
  const placeOf = placesAfter(step);
  const pages = (pagesToName.get() ?? []).flatMap((page) => {
    const place = placeOf(page - 1);
    return place === undefined ? [] : place + 1;
  });
  pagesToName.set(pages.length > 0 ? pages : undefined);
}

export function takeStepOfOther(session: ViewerSession, step: ManipulationChangedPayload) {
  correctOvertaken(session, step);
  repagePagesToName(session, step);
  applyManipulationStepToComments(step);
  session.viewer.current?.importManipulationSteps(JSON.stringify(step)).catch(Crashlog.reportError);
  // Its pages came with a new file.
  if (step.type !== MANIPULATION_TYPE.MERGE_PAGE) return;
  session.placeForOthers = placesAfter(step);
  offerUpdatedFile(session);
}

interface SyncStatusPayload {
  isSyncing: boolean;
  roomId?: string;
  /** The file could not be stored: nothing is new. */
  isFailed?: boolean;
}

/** Hears what the others do to the document, from the moment it has loaded. */
export function listenToCollaborators(session: ViewerSession, documentId: string) {
  const { viewer } = session;
  const isElsewhere = (roomId?: string) => !!roomId && roomId !== documentId;

  const annotationChanged = async (payload: AnnotationItem & { documentId?: string }) => {
    if (payload.documentId !== documentId) return;
    if (session.addingPages) await session.addingPages;
    // Whoever sent it didn't know yet what was done to the pages here.
    const xfdf = openPageSteps(documentId).reduce<XfdfCommand | undefined>(
      (command, step) => command && withPage(command, placesAfter(step)),
      payload.xfdf,
    );
    if (!xfdf || isOverruled(session, { ...payload, xfdf })) return;
    session.noticeChange(payload.annotationId, xfdf, false);
    await importAnnotationItems(session, [{ ...payload, xfdf }]);
  };
  const manipulationChanged = (payload: ManipulationChangedPayload) => {
    if (!isElsewhere(payload.roomId)) takeStepOfOther(session, payload);
  };
  let stepsInNewFile = 0;
  const syncStatus = ({ isSyncing, roomId, isFailed }: SyncStatusPayload) => {
    if (isElsewhere(roomId)) return;
    if (isSyncing) stepsInNewFile = waitingSteps(openedDocument().manipulationStep).length;
    else if (!isFailed) dispatch(takeStoredFile({ documentId, stepCount: stepsInNewFile }));
    session.isCollaboratorSyncing.set(isSyncing);
    if (isSyncing) return;
    if (viewerRoad.waitsForStoredFile) void viewer.current?.onFinishSyncFileS3(true);
    if (!isFailed) ToastService.success({ msg: 'Document has been updated' });
  };

  session.listen([
    { key: SocketEvent.ANNOTATION_CHANGED, callBack: annotationChanged },
    { key: SocketEvent.MANIPULATION_CHANGE, callBack: manipulationChanged },
    { key: SocketEvent.STATUS_SYNC_FILE_TO_S3, callBack: syncStatus },
    { key: `${SocketEvent.UPDATE_TEXT_CONTENT}-${documentId}`, callBack: () => offerUpdatedFile(session) },
  ]);
}

/** A file that others merged in shows by there being more pages than here. */
export function listenToMerges(session: ViewerSession, documentId: string) {
  const callBack = async ({ totalPages }: { totalPages: number }) => {
    const pageCount = await session.viewer.current?.getPageCount();
    if (pageCount && pageCount < totalPages && !session.isOutdated) offerUpdatedFile(session);
  };
  session.listen([{ key: `${SocketEvent.MERGED_DOCUMENT}-${documentId}`, callBack }]);
}
