import { createDialogService } from '@/services/dialogs/createDialogService';

interface OpenViewerHandle {
  /** Same as the viewer's back button: prompts the user first if changes would be lost. */
  leave(): void;
  reopen(): void;
}

/** Controls the open viewer from outside. */
export const [openViewerRef, OpenViewerService] = createDialogService<OpenViewerHandle>('leave', 'reopen');
