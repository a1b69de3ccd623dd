import { createDialogService } from '@/services/dialogs/createDialogService';

interface OpenViewerHandle {
  reopen(): void;
}

/** Controls the open viewer from outside. */
export const [openViewerRef, OpenViewerService] = createDialogService<OpenViewerHandle>('reopen');
