import { createDialogService } from '@/services/dialogs/createDialogService';

interface OpenViewerHandle {
  reopen(): void;
  /** Opens the sign-in sheet over the document. */
  signIn(): void;
}

/** Controls the open viewer from outside. */
export const [openViewerRef, OpenViewerService] = createDialogService<OpenViewerHandle>('reopen', 'signIn');
