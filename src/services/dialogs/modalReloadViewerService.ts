import { createDialogService } from './createDialogService';

interface ReloadNoticeHandle {
  open(message?: string): void;
  isOpen(): boolean;
}

/** Tells that the open document has changed under the user. Without a viewer there is nothing to tell. */
export const [modalReloadViewerRef, ModalReloadViewerService] = createDialogService<ReloadNoticeHandle>(
  'open',
  'isOpen',
);
