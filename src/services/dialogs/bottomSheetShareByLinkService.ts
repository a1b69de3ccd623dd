import { createRef } from 'react';

interface ShareByLinkHandle {
  show(): void;
  close(): void;
}

export const bottomSheetShareByLinkRef = createRef<ShareByLinkHandle>();

/** Bottom sheet with the open document's link, shown on top of any screen. Tablets use a separate screen instead. */
export const BottomSheetShareByLinkService = {
  show: () => bottomSheetShareByLinkRef.current?.show(),
  close: () => bottomSheetShareByLinkRef.current?.close(),
};
