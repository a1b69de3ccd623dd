import { createRef } from 'react';
import type { FolderData } from '@/state/records';

export interface CreateFolderOptions {
  /** The folder to edit; without one a new folder is made. */
  selectFolder?: FolderData;
}

export interface CreateFolderHandle {
  open(options?: CreateFolderOptions): void;
  close(): void;
}

export const ModalCreateFolderRef = createRef<CreateFolderHandle>();

/** The dialog that makes a folder, or changes its name and colour. */
export const CreateFolderService = {
  open: (options?: CreateFolderOptions) => ModalCreateFolderRef.current?.open(options),
  close: () => ModalCreateFolderRef.current?.close(),
};
