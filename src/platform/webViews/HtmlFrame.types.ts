import type { Ref } from 'react';

export interface HtmlFrameHandle {
  post(text: string): void;
  /** Gives the web view keyboard focus; keys then go to the element that the page has focused. */
  focus(): void;
}

export interface HtmlFrameProps {
  /** A complete HTML document. It loads no files, needs no network, and talks to the app only through messages. */
  html: string;
  title: string;
  onMessage(text: string): void;
  onLoad(): void;
  ref?: Ref<HtmlFrameHandle>;
}
