/*
 * Drives the screen that moves one or more documents to a chosen destination. Pressing Move either
 * starts the move at once or asks a question first, depending on whether any document would leave
 * its workspace. The move fetches a file if one is needed, dispatches the action for a folder or
 * another destination, and on success refreshes the list, leaves the screen and shows a toast.
 */
import { useState } from 'react';
import { fetchFileForTransfer, isInCloudDrive } from '@/cloud/storeCloudDocument';
import { useDocumentList } from '@/documents/useDocumentList';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { ToastService } from '@/services/dialogs/toastService';
import { getState } from '@/services/storeAccess';
import { isOpenInViewer } from '@/state/document/documentSelectors';
import { moveDocuments, moveDocumentToFolder } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { type DestinationItem, destinationOf, isFolder, isPersonalDestination, leavesWorkspace } from './destinations';
import { customComponentToastMessage, MoveQuestion } from './transferTexts';
import { useControlMoveAndMakeACopy } from './useControlMoveAndMakeACopy';

/** Time for the viewer to reappear. */
const RELOAD_NOTICE_DELAY_MS = 1000;

/** Moves documents. Asks for confirmation first if that changes who has access. */
export function useMoveDocuments(documents: DocumentData[]) {
  const dispatch = useAppDispatch();
  const { onRefresh } = useDocumentList();
  const control = useControlMoveAndMakeACopy({ documents, isMove: true });
  const { itemSelected, level, zurava } = control;
  const [loading, setLoading] = useState(false);
  const [isFetching, setIsFetching] = useState(false);

  // Takes the destination as an argument, so the toast names the place the documents were moved to
  // even if the selection has changed since.
  const showMoved = (item: DestinationItem) => {
    // The reload notice concerns only a single moved document that is open in the viewer.
    if (documents.length === 1 && isOpenInViewer(getState(), documents[0]._id)) {
      setTimeout(() => {
        // Checked when the timer fires rather than when it is set, so a notice opened in the
        // meantime is not opened twice.
        if (!ModalReloadViewerService.isOpen()) ModalReloadViewerService.open();
      }, RELOAD_NOTICE_DELAY_MS);
    }
    onRefresh();
    NavigationService.leave(RouteName.MOVE_DOCUMENTS);
    const message = customComponentToastMessage(item, zurava, { isMove: true, count: documents.length });
    ToastService.success({ renderContent: () => message });
  };

  const move = async (item: DestinationItem) => {
    const [first] = documents;
    // Among the user's own documents, the file can stay in its cloud drive.
    const needsFile = isInCloudDrive(first) && !isPersonalDestination(item);
    setIsFetching(needsFile);
    const file = needsFile ? await fetchFileForTransfer(first) : undefined;
    setIsFetching(false);
    // The move cannot go on without the file. `isFetching` is already cleared, so the user can
    // press Move again.
    if (needsFile && !file) return;
    setLoading(true);
    const documentIds = documents.map(({ _id }) => _id);
    // Common to both actions. `loading` is cleared on success and on failure, as the screen would
    // otherwise keep showing progress.
    const outcome = {
      file,
      callBackSuccess: () => {
        showMoved(item);
        setLoading(false);
      },
      callBackFailure: () => setLoading(false),
      onDestinationMissing: control.onDestinationMissing,
    };
    // A folder is addressed by its ID alone, while other destinations are spread into the input as
    // the fields that `destinationOf` returns.
    dispatch(
      isFolder(item)
        ? moveDocumentToFolder({ ...outcome, input: { documentIds, folderId: item._id, isNotify: false } })
        : moveDocuments({ ...outcome, input: { documentIds, ...destinationOf(item), isNotify: false } }),
    );
  };

  const handlePressMove = () => {
    if (!itemSelected) return;
    // One document that leaves its workspace is enough to require the question. With three
    // documents of which one leaves, the user is asked once, and the answer applies to all three.
    if (!documents.some((document) => leavesWorkspace(document, itemSelected, level))) {
      void move(itemSelected);
      return;
    }
    void ConfirmModalService.show({
      image: ImageAssets.TOAST_INFO,
      title: 'Confirmation',
      renderContent: () => <MoveQuestion item={itemSelected} level={level} documents={documents} />,
      labelButtonYes: 'Move',
      labelButtonNo: 'Cancel',
      // Uses the selection from the time of the press, the same one that the question shows.
      onPressYes: () => move(itemSelected),
    });
  };

  return { control, loading, isFetching, handlePressMove };
}
