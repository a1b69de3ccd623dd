import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';

/** A promise on phones, which fails when a file in the message can't be read. */
export type PostToPage = (message: ToPage) => unknown;

export interface PageFrameProps {
  /** For work without a viewer: leaves the prepared page to the next document. */
  isHidden?: boolean;
  /** `post` answers the page that the message came from. */
  onMessage(message: FromPage, post: PostToPage): void;
}
