import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';

export interface PageFrameProps {
  /** For work without a viewer: leaves the prepared page to the next document. */
  isHidden?: boolean;
  /** `post` answers the page that the message came from. */
  onMessage(message: FromPage, post: (message: ToPage) => void): void;
}
