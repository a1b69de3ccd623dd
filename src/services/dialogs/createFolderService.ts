import type { FolderData } from '@/state/records';
import { createDialogService } from './createDialogService';

export interface CreateFolderOptions {
  /** The folder to edit; without one a new folder is made. */
  selectFolder?: FolderData;
}

interface CreateFolderHandle {
  open(options?: CreateFolderOptions): void;
  close(): void;
}

/** The dialog that makes a folder, or changes its name and colour. */
export const [ModalCreateFolderRef, CreateFolderService] = createDialogService<CreateFolderHandle>('open', 'close');
