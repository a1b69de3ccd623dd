import type { Ref } from 'react';

export interface HtmlFrameHandle {
  post(text: string): void;
  /** What the page focuses inside itself takes the keys from then on. */
  focus(): void;
}

export interface HtmlFrameProps {
  /** A whole page. It runs by itself: no file, no network, nothing of the app but its messages. */
  html: string;
  title: string;
  onMessage(text: string): void;
  onLoad(): void;
  ref?: Ref<HtmlFrameHandle>;
}
