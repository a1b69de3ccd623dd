import { createTextChannel, findBuffers } from '@/platform/webViews/pageTextChannel';
import type { FromPage, ToPage } from './messages';

declare global {
  interface Window {
    ReactNativeWebView?: { postMessage(text: string): void };
    /** The app calls this in the web view on phones. */
    receiveFromApp?(text: string): void;
  }
}

/** Connects the page to the app: through the parent window in browsers, through the web view on phones. */
export function connectToApp(receive: (message: ToPage) => void): (message: FromPage) => void {
  const webView = window.ReactNativeWebView;
  if (webView) {
    const channel = createTextChannel(
      (text) => webView.postMessage(text),
      (message) => receive(message as ToPage),
    );
    window.receiveFromApp = channel.receiveText;
    return channel.post;
  }
  window.addEventListener('message', (event) => {
    if (event.source === window.parent) receive(event.data as ToPage);
  });
  return (message) => window.parent.postMessage(message, '*', findBuffers(message));
}
