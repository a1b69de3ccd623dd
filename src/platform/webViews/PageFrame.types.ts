import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';

/** On phones it returns a promise, which rejects if a file in the message can't be read. */
export type PostToPage = (message: ToPage) => unknown;

export interface PageFrameProps {
  /** True for background work on files, without a visible document. */
  isHidden?: boolean;
  /** `post` replies to the page that sent the message. */
  onMessage(message: FromPage, post: PostToPage): void;
}
