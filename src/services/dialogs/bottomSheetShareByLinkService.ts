import { createRef } from 'react';

interface ShareByLinkHandle {
  show(): void;
  close(): void;
}

export const bottomSheetShareByLinkRef = createRef<ShareByLinkHandle>();

/** The link of the open document, over whatever screen shows. Tablets have a screen for it. */
export const BottomSheetShareByLinkService = {
  show: () => bottomSheetShareByLinkRef.current?.show(),
  close: () => bottomSheetShareByLinkRef.current?.close(),
};
