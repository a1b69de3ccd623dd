/*
 * Carries the page edits made in the viewer over to the server. Blank pages, rotations, deletions
 * and moves go through `runPageStep`, which requests one step, unlocks the page tools and then
 * shows an error or logs the edit. An added file takes a longer way: `storeMergedFile` uploads it
 * together with, or followed by, its merge step, and `addFile` then reopens the document. Both
 * ways report back through the outcome of the change, where anything but 'done' counts as a
 * failure.
 */
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { prepareEngine } from '@/platform/webViews/pdfEngine';
import { ToastService } from '@/services/dialogs/toastService';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import type { AddedFile } from '@/viewer-bridge/document-view/messages';
import { MANIPULATION_TYPE } from '@/xfdf/pageSteps';
import { MAXIMUM_FILE_BYTES, WOULD_BECOME_TOO_LARGE } from '@/xfdf/sizeLimit';
import { type PageStepRequest, requestPageStep } from '../collaboration/pageChanges';
import { reopenDocument } from '../collaboration/reopen';
import type { OpenViewer } from '../session/OpenViewer';
import type { SharedPages } from '../session/SharedPages';
import { signedInUser } from '../session/signedInUser';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { showSaveError, withSavingOverlay } from './fileSaving';
import { documentToStore, storeFile, type WrittenFile } from './storeFile';

/**
 * Has no entry for 'done', so that outcome must be ruled out before an outcome is used as the key.
 */
const failureMessages = {
  conflict: 'Somebody else changed the pages at the same moment. Please try again.',
  rejected: 'Your last changes could not be saved.',
  lost: 'The connection was lost. Please check your last page change.',
};

/** The viewer locks its page tools until the step has succeeded or failed. */
async function runPageStep(
  pages: SharedPages,
  step: PageStepRequest,
  pageRevision: number | undefined,
  onDone: () => void,
) {
  const outcome = await requestPageStep(pages, step, pageRevision);
  // Comes before the checks below, so that the tools are unlocked after a failed step too.
  releasePageTools(pages.viewer);
  // The viewer may have been closed during the request. Then there is neither a message nor a
  // tracked event.
  if (!pages.viewer.current) return;
  if (outcome !== 'done') return ToastService.error({ msg: failureMessages[outcome] });
  // Reached only after 'done', so a refused or lost step is not tracked.
  onDone();
  // Needed for the thumbnail when the pages are saved.
  void prepareEngine();
}

/**
 * The empty list contains no step to carry out. The call is made for its effect on the locked
 * tools, and is skipped if the viewer is gone.
 */
const releasePageTools = (viewer: OpenViewer) => void viewer.current?.importManipulationSteps('[]');

const track = ({ document }: OpenViewer, event: string, facts: Record<string, string>) =>
  void TrackingEvent.logEvent(event, { TavixFileId: document._id ?? '', ...facts });

/**
 * Indexed by `typeMergePage`: 0 gives 'camera' and 1 gives 'photoLibrary'. Other values fall back
 * to 'deviceFileStorage' below.
 */
const mergeSources = ['camera', 'photoLibrary'];

/** The added pages exist only in this file, so it is stored before other clients are told about them. */
async function storeMergedFile(pages: SharedPages, file: AddedFile & WrittenFile) {
  const { pageNumber, pageRevision, path, totalPages, totalPagesBeforeMerge, typeMergePage } = file;
  const document = documentToStore(pages.viewer);
  const { documentId } = document;
  const userId = signedInUser()._id ?? '';
  // With a page revision, the merge step travels in the upload request itself, so no socket is
  // needed. Without one, it has to be emitted separately afterwards.
  if (pageRevision === undefined && !socket.connected()) {
    // The step that follows the file would be sent too late, so that annotations would stay on the wrong pages.
    await discardFile(path);
    return 'lost';
  }
  // A file of exactly the maximum size is refused too. As `storeFile` is not reached, the local
  // copy has to be deleted here.
  if ((await fileStore.size(path)) >= MAXIMUM_FILE_BYTES) {
    await discardFile(path);
    throw new Error(WOULD_BECOME_TOO_LARGE);
  }
  track(pages.viewer, TRACKING_EVENT.DOCUMENT_MERGED, {
    mergeOption: mergeSources[typeMergePage] ?? 'deviceFileStorage',
    otherFileSource: 'local',
  });
  // Sent after the checks above, so a refused file announces nothing. From here on, the `finally`
  // block below sends the matching end event on success and on failure.
  socket.emit(SocketEvent.START_MERGING_DOCUMENT, { documentId, userId });
  const emitMerged = (pageCount: number) =>
    socket.emit(SocketEvent.MERGED_DOCUMENT, { documentId, userId, totalPages: pageCount });
  // If 5 pages become 8, `numberOfPageToMerge` is 3.
  const step = {
    type: MANIPULATION_TYPE.MERGE_PAGE,
    option: {
      numberOfPageToMerge: totalPages - totalPagesBeforeMerge,
      positionToMerge: pageNumber,
      totalPagesBeforeMerge,
      totalPages,
      isSaveLimit: false,
    },
  };
  // Stays false if `storeFile` throws, so the end event then carries the old page count. When 5
  // pages become 8, it reports 8 after success and 5 otherwise.
  let isStored = false;
  try {
    // Only lost responses are retried. Without `writeAgain`, a conflict is returned at once, and
    // the user has to add the file again.
    const outcome = await storeFile(pages, { path, pageRevision }, { document, pageChange: step, maxAttempts: 3 });
    isStored = outcome === 'done';
    // Emitted only once the file is stored, because the step refers to pages that the old file
    // lacks.
    if (isStored && pageRevision === undefined) {
      socket.emit(SocketEvent.SEND_MANIPULATION_CHANGED, { ...step, roomId: documentId, userId });
    }
    return outcome;
  } finally {
    // Send this after the page step, which renumbers the pages behind the new ones.
    setTimeout(emitMerged, 200, isStored ? totalPages : totalPagesBeforeMerge);
  }
}

/** Stores the merged file first, then reopens the document to show the new pages. */
async function addFile(pages: SharedPages, file: AddedFile & WrittenFile) {
  const { viewer } = pages;
  try {
    const outcome = await withSavingOverlay(pages, () => storeMergedFile(pages, file));
    // Turned into an error so that the catch block reports it, even if the viewer has been closed
    // meanwhile.
    if (outcome === 'lost') throw new Error('The service gave no answer');
    if (!viewer.current) return;
    if (outcome !== 'done') ToastService.error({ msg: failureMessages[outcome] });
    // While the socket is disconnected, only reopening loads the current pages, which the next merge needs.
    if (outcome === 'done' || !socket.connected()) void reopenDocument(viewer);
  } catch (error) {
    showSaveError(error, 'The new pages could not be saved. You see the document as it was before.');
  } finally {
    // Also runs after the early return. Reopening is not awaited, so it may still be in progress
    // here.
    releasePageTools(viewer);
  }
}

/** Sends page changes to the server, which puts them in order and sends them to everyone. */
export const pageTools: CreateViewerFeature = ({ pages, viewer }) => ({
  eventHandlers: {
    onAddedBlankedPages({ pageNumbers, totalPages, pageRevision }) {
      const step = { type: MANIPULATION_TYPE.INSERT_BLANK_PAGE, option: { insertPages: pageNumbers }, totalPages };
      void runPageStep(pages, step, pageRevision, () =>
        track(viewer, TRACKING_EVENT.DOCUMENT_MERGED, { mergeOption: 'blankPage', otherFileSource: 'local' }),
      );
    },
    onRotatePages({ pageNumbers, pageRevision }) {
      const step = { type: MANIPULATION_TYPE.ROTATE_PAGE, option: { angle: 1, rotatePages: pageNumbers } };
      void runPageStep(pages, step, pageRevision, () =>
        track(viewer, TRACKING_EVENT.DOCUMENT_ROTATED, {
          pagesToRotate: pageNumbers.join(','),
          pagesFrom: '',
          pagesTo: '',
        }),
      );
    },
    onDeletePages({ pageNumbers, deletedAnnotIds, totalPages, pageRevision }) {
      if (pageNumbers.length === 0) return;
      const option = { pagesRemove: pageNumbers };
      void runPageStep(
        pages,
        { type: MANIPULATION_TYPE.REMOVE_PAGE, option, deletedAnnotIds, totalPages },
        pageRevision,
        () => {
          // Logs one event for each page: deleting pages 2 and 5 gives two events.
          for (const page of pageNumbers)
            track(viewer, TRACKING_EVENT.DOCUMENT_PAGE_DELETED, { pageToDelete: String(page) });
        },
      );
    },
    onMovePages({ pagesToMove, insertBeforePage, pageRevision }) {
      const step = { type: MANIPULATION_TYPE.MOVE_PAGE, option: { pagesToMove, insertBeforePage } };
      // Only the logged `from` is reduced by one. For `pagesToMove` 4 and `insertBeforePage` 2, it
      // logs '3' and '2', while the step keeps 4 and 2.
      void runPageStep(pages, step, pageRevision, () =>
        track(viewer, TRACKING_EVENT.DOCUMENT_PAGE_MOVED, {
          from: String(pagesToMove - 1),
          to: String(insertBeforePage),
        }),
      );
    },
    onFileAdded: (file) => void addFile(pages, file),
  },
});
