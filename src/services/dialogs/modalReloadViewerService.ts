import { createRef } from 'react';

export interface ReloadNoticeHandle {
  open(message?: string): void;
  isOpen(): boolean;
}

export const modalReloadViewerRef = createRef<ReloadNoticeHandle>();

/** Tells that the open document has changed under the user. Without a viewer there is nothing to tell. */
export const ModalReloadViewerService = {
  open: (message?: string) => modalReloadViewerRef.current?.open(message),
  isOpen: () => modalReloadViewerRef.current?.isOpen() ?? false,
};
