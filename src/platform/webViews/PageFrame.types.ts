import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';

/** On phones it returns a promise, which rejects if a file in the message can't be read. */
export type PostToPage = (message: ToPage) => unknown;

/** The `onDocumentError` of a document that the web view can't open: it needs more memory than the system allows. */
export const DOCUMENT_TOO_LARGE = 'The web view was ended twice';

export const isDocumentLoaded = (message: FromPage) => message.type === 'event' && 'onDocumentLoaded' in message.event;

export interface PageFrameProps {
  /** True for background work on files, without a visible document. */
  isHidden?: boolean;
  /** `post` replies to the page that sent the message. */
  onMessage(message: FromPage, post: PostToPage): void;
}
