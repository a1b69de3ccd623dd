import { createDialogService } from './createDialogService';

interface ShareByLinkHandle {
  show(documentId: string): void;
  close(): void;
}

/** Bottom sheet with a document's link, shown on top of any screen. Tablets use a separate screen instead. */
export const [bottomSheetShareByLinkRef, BottomSheetShareByLinkService] = createDialogService<ShareByLinkHandle>(
  'show',
  'close',
);
