/*
 * Carries messages between the page and the app and reports user input on the way. `connectToApp`
 * chooses the transport once, by whether a React Native web view is present, and returns the
 * function for posting. Activity is reported only in browsers, touches in both cases.
 */
import { createTextChannel, findBuffers } from '@/platform/webViews/pageTextChannel';
import type { FromPage, ToPage } from './messages';

declare global {
  interface Window {
    ReactNativeWebView?: { postMessage(text: string): void };
    /** The app calls this in the web view on phones. */
    receiveFromApp?(text: string): void;
  }
}

const ACTIVITY_INTERVAL_MS = 1000;

function reportActivity(post: (message: FromPage) => void) {
  // Starts one interval in the past, so that input right after loading is reported: at 200 ms, 200
  // + 1000 is not below 1000.
  let reportedAt = -ACTIVITY_INTERVAL_MS;
  const report = () => {
    if (performance.now() - reportedAt < ACTIVITY_INTERVAL_MS) return;
    reportedAt = performance.now();
    post({ type: 'activity' });
  };
  for (const kind of ['scroll', 'keydown']) {
    // Scroll events of inner elements don't bubble, so only a capturing listener on the window
    // notices them.
    window.addEventListener(kind, report, { capture: true, passive: true });
  }
}

const reportTouches = (post: (message: FromPage) => void) =>
  window.addEventListener('pointerdown', () => post({ type: 'touch' }), { capture: true, passive: true });

/** Connects the page to the app: through the parent window in browsers, through the web view on phones. */
export function connectToApp(receive: (message: ToPage) => void): (message: FromPage) => void {
  const webView = window.ReactNativeWebView;
  if (webView) {
    const channel = createTextChannel(
      (text) => webView.postMessage(text),
      (message) => receive(message as ToPage),
    );
    window.receiveFromApp = channel.receiveText;
    reportTouches(channel.post);
    return channel.post;
  }
  window.addEventListener('message', (event) => {
    if (event.source === window.parent) receive(event.data as ToPage);
  });
  // The buffers are transferred, not copied, so the page can't use them after posting.
  const post = (message: FromPage) => window.parent.postMessage(message, '*', findBuffers(message));
  reportActivity(post);
  reportTouches(post);
  return post;
}
