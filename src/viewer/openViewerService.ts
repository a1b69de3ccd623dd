import { createDialogService } from '@/services/dialogs/createDialogService';

interface OpenViewerHandle {
  /** As if its own way out had been pressed: it asks first where something would be lost. */
  leave(): void;
}

/** For what comes from outside while a document is open. */
export const [openViewerRef, OpenViewerService] = createDialogService<OpenViewerHandle>('leave');
