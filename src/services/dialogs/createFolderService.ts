import type { FolderData } from '@/state/records';
import { createDialogService } from './createDialogService';

export interface CreateFolderOptions {
  /** The folder to edit. Without it, a new folder is created. */
  selectFolder?: FolderData;
}

interface CreateFolderHandle {
  open(options?: CreateFolderOptions): void;
  close(): void;
}

/** Dialog to create a folder or to edit its name and colour. */
export const [ModalCreateFolderRef, CreateFolderService] = createDialogService<CreateFolderHandle>('open', 'close');
