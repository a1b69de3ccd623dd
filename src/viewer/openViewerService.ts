import { createDialogService } from '@/services/dialogs/createDialogService';

interface OpenViewerHandle {
  /** As if its own way out had been pressed: it asks first where something would be lost. */
  leave(): void;
  /** Loads the document anew. */
  reopen(): void;
}

/** For what happens around an open document. */
export const [openViewerRef, OpenViewerService] = createDialogService<OpenViewerHandle>('leave', 'reopen');
