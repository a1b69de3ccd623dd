/*
 * Passes on what the user does with the pages: each change becomes one step that is delivered to
 * the service and applied to the comments kept here. Blank, rotated, deleted and moved pages go
 * straight to announce. An added file takes a longer way through addFile and storeMergedFile,
 * which write and upload the whole document and announce the step only once the upload has
 * succeeded. If that fails, the user is told and the document opens anew without the pages. While
 * it runs, session.addingPages holds a promise for its end.
 */
import { dropFile } from '@/platform/dropFile';
import { fileStore } from '@/platform/fileStore';
import { prepareEngine } from '@/platform/pdfEngine';
import { randomId } from '@/platform/randomId';
import { socket } from '@/services/socketClient';
import { MANIPULATION_TYPE, SocketEvent } from '@/services/socketEvent';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import type { AddedFile } from '@/viewer-bridge/document-view/messages';
import { deliver } from './changeDelivery';
import { tellFailure, whileStoring } from './fileSaving';
import { applyManipulationStepToComments, type ManipulationChangedPayload } from './pageSteps';
import { reopenDocument } from './reopen';
import { documentToStore, saveDocFileToS3 } from './storeFile';
import { openedDocument, signedInUser, type ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import { MAX_SIZE_AVAILABLE_MERGE_PAGE } from './viewerRules';

type Step = Omit<ManipulationChangedPayload, 'roomId'>;

function announce(step: Step, roomId = openedDocument()._id ?? '') {
  // One payload serves both calls below, so the delivered message and the local step carry the
  // same changeId.
  const payload: ManipulationChangedPayload = { ...step, roomId, changeId: randomId() };
  deliver(SocketEvent.SEND_MANIPULATION_CHANGED, { ...payload, userId: signedInUser()._id ?? '' });
  // Errors in here are reported and swallowed, so a step that was handed over still counts if the
  // local comments could not follow it.
  applyManipulationStepToComments(payload);
  // For the picture of the file that is stored when the pages are closed.
  void prepareEngine();
}

const track = (event: string, facts: Record<string, string>) =>
  void TrackingEvent.logEvent(event, { TavixFileId: openedDocument()._id ?? '', ...facts });

/**
 * Indexed by typeMergePage: 0 is the camera, 1 the photo library, and any other value falls back
 * to deviceFileStorage.
 */
const mergeSources = ['camera', 'photoLibrary'];

/** The added pages exist nowhere else: they are stored before anybody hears of them. */
async function storeMergedFile(session: ViewerSession, file: AddedFile) {
  const { pageNumber, totalPages, totalPagesBeforeMerge, typeMergePage } = file;
  // Taken before the first wait, so the upload and all later messages name the same document, even
  // if another one is opened meanwhile.
  const document = documentToStore(session);
  const { documentId } = document;
  const merge = { documentId, userId: signedInUser()._id ?? '' };
  const path = await session.viewer.current?.saveDocument();
  if (!path) throw new Error('The viewer could not write the file');
  // A file of exactly the maximum size is refused too. This comes before START_MERGING_DOCUMENT,
  // so no message about the attempt goes out.
  if ((await fileStore.size(path)) >= MAX_SIZE_AVAILABLE_MERGE_PAGE) {
    await dropFile(path);
    throw new Error('The document would become larger than 200 MB');
  }
  track(TRACKING_EVENT.DOCUMENT_MERGED, {
    mergeOption: mergeSources[typeMergePage] ?? 'deviceFileStorage',
    otherFileSource: 'local',
  });
  socket.emit(SocketEvent.START_MERGING_DOCUMENT, merge);
  const tellMerged = (pageCount: number) =>
    socket.emit(SocketEvent.MERGED_DOCUMENT, { ...merge, totalPages: pageCount });
  try {
    await saveDocFileToS3(path, document);
  } catch (error) {
    // The start was already announced, so a failure has to end it as well. The old page count says
    // that nothing was added.
    tellMerged(totalPagesBeforeMerge);
    throw error;
  }
  // With 10 pages before and 13 after, 3 pages were added.
  const numberOfPageToMerge = totalPages - totalPagesBeforeMerge;
  const option = {
    numberOfPageToMerge,
    positionToMerge: pageNumber,
    totalPagesBeforeMerge,
    totalPages,
    isSaveLimit: false,
  };
  announce({ type: MANIPULATION_TYPE.MERGE_PAGE, option }, documentId);
  // After the step, which moves what lies behind the new pages.
  setTimeout(() => tellMerged(totalPages), 200);
}

async function addFile(session: ViewerSession, file: AddedFile) {
  try {
    const isMerged = storeMergedFile(session, file);
    // This promise never rejects: whoever waits for it learns only that the work has ended. The
    // error stays in isMerged, for the catch below.
    session.addingPages = isMerged.catch(() => {});
    await whileStoring(session, () => isMerged);
  } catch (error) {
    tellFailure(error, 'The new pages could not be saved. You see the document as it was before.');
    // Marks on pages that nobody else has would end up in the wrong place.
    if (session.viewer.current) reopenDocument(session);
  } finally {
    session.addingPages = undefined;
  }
}

/** What the user does with the pages, told to the service and to everybody who has the document open. */
export const pageTools: CreateViewerFeature = (session) => ({
  answers: {
    onAddedBlankedPages({ pageNumbers, totalPages }) {
      announce({ type: MANIPULATION_TYPE.INSERT_BLANK_PAGE, option: { insertPages: pageNumbers }, totalPages });
      track(TRACKING_EVENT.DOCUMENT_MERGED, { mergeOption: 'blankPage', otherFileSource: 'local' });
    },
    onRotatePages({ pageNumbers }) {
      announce({ type: MANIPULATION_TYPE.ROTATE_PAGE, option: { angle: 1, rotatePages: pageNumbers } });
      track(TRACKING_EVENT.DOCUMENT_ROTATED, { pagesToRotate: pageNumbers.join(','), pagesFrom: '', pagesTo: '' });
    },
    onDeletePages({ pageNumbers, deletedAnnotIds, totalPages }) {
      // An empty selection causes neither a step nor a tracking event.
      if (pageNumbers.length === 0) return;
      const option = { pagesRemove: pageNumbers };
      announce({ type: MANIPULATION_TYPE.REMOVE_PAGE, option, deletedAnnotIds, totalPages });
      // Deleting pages 2 and 5 sends one step, but tracks two events.
      for (const page of pageNumbers) track(TRACKING_EVENT.DOCUMENT_PAGE_DELETED, { pageToDelete: String(page) });
    },
    onMovePages({ pagesToMove, insertBeforePage }) {
      announce({ type: MANIPULATION_TYPE.MOVE_PAGE, option: { pagesToMove, insertBeforePage } });
      track(TRACKING_EVENT.DOCUMENT_PAGE_MOVED, { from: String(pagesToMove - 1), to: String(insertBeforePage) });
    },
    onFileAdded: (file) => void addFile(session, file),
  },
});
