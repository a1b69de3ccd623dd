import { createDialogService } from './createDialogService';

interface ReloadNoticeHandle {
  open(): void;
  isOpen(): boolean;
}

/** Dialog saying that the open document has changed and must be reloaded. Only works while the viewer is open. */
export const [modalReloadViewerRef, ModalReloadViewerService] = createDialogService<ReloadNoticeHandle>(
  'open',
  'isOpen',
);
