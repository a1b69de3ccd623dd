import { createRef } from 'react';

interface ShareByLinkHandle {
  show(documentId: string): void;
  close(): void;
}

export const bottomSheetShareByLinkRef = createRef<ShareByLinkHandle>();

/** Bottom sheet with a document's link, shown on top of any screen. Tablets use a separate screen instead. */
export const BottomSheetShareByLinkService = {
  show: (documentId: string) => bottomSheetShareByLinkRef.current?.show(documentId),
  close: () => bottomSheetShareByLinkRef.current?.close(),
};
