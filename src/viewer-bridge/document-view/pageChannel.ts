import { createTextChannel, findBuffers } from '@/platform/pageTextChannel';
import type { FromPage, ToPage } from './messages';

declare global {
  interface Window {
    ReactNativeWebView?: { postMessage(text: string): void };
    /** Called by the app in a web view of a phone. */
    receiveFromApp?(text: string): void;
  }
}

/** The page's end of the way to the app: a frame in the browser, a web view on phones. */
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
