/*
 * Offers to move a cloud document into Tavix storage when the viewer asks for it, and does so if
 * the user agrees. The viewer's event opens a confirmation, whose button starts the conversion.
 * The viewer hears the result first; only after a success are the sync status hidden and the
 * service informed.
 */
import { storeCloudDocument } from '@/cloud/storeCloudDocument';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { whileLoading } from '@/services/requests/loading';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { setLoadingApp } from '@/state/app/appSlice';
import { ImageAssets } from '@/ui/images/imageAssets';
import type { OpenViewer } from '../session/OpenViewer';
import type { CreateViewerFeature } from '../session/viewerFeature';

async function convert(viewer: OpenViewer) {
  const { document } = viewer;
  const onFailure = () => ToastService.error({ msg: 'Convert failed. Please try again' });
  const isStored = await whileLoading(setLoadingApp, () => storeCloudDocument(document, { onFailure }));
  // The viewer gets the result either way, so this stands before the early return. After a failure
  // it is told false, and the toast has already come from `onFailure`.
  void viewer.current?.setIsLocalFileTavixStorage(isStored);
  if (!isStored) return;
  // The document no longer belongs to the drive, so hide the sync status.
  void viewer.current?.setSyncDocumentStatus('none');
  // Viewers that have this document open listen for this event and offer their users a reload.
  socket.emit(SocketEvent.UPDATE_TEXT_CONTENT, { documentId: document._id });
  ToastService.success({ msg: 'Converted successfully' });
}

/** Page tools only work on files in Tavix storage, so offers to convert files of a cloud drive. */
export const convertFile: CreateViewerFeature = ({ viewer }) => ({
  eventHandlers: {
    startSaveToTavixStorage: ({ uri }) => {
      if (!uri) return;
      void ConfirmModalService.show({
        image: ImageAssets.CONVERT_DOCUMENT,
        title: 'Page Tools are not available',
        content: 'Convert your file to Tavix Storage to use these tools.',
        labelButtonYes: 'Convert',
        onPressYes: () => void convert(viewer),
        labelButtonNo: 'Cancel',
      });
    },
  },
});
