import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';
import { serviceUrl } from '../settings/configuration';
import { isDocumentLoaded, type PageFrameProps } from './PageFrame.types';
import type { PreparedPageProps } from './PageSlot';
import { findBuffers } from './pageTextChannel';

type Receiver = PageFrameProps['onMessage'];

interface RunningPage {
  frame: HTMLIFrameElement;
  /** Passes buffered and future messages of the page to the receiver. */
  listen(receiver: Receiver): void;
  stop(): void;
}

/** The next page is prepared once the document has been left alone for this long: it would slow down scrolling. */
const IDLE_MS = 5000;

/** The viewer page sends a message as soon as it runs. A frame that loads without one shows a browser error. */
const FIRST_MESSAGE_TIMEOUT_MS = 2000;

/** Some browsers don't fire `load` for their error page, so loading is also retried after this time. */
const LOAD_TIMEOUT_MS = 20_000;

let preparedPage: RunningPage | undefined;

/** True while a document opens: starting a second PDF engine at the same time would slow it down. */
let isPreparationPaused = false;
let nextPageTimer: ReturnType<typeof setTimeout> | undefined;

function startPage(parent: Element): RunningPage {
  const frame = document.createElement('iframe');
  // The device pixel ratio is passed in the hash, because emulated devices report it only to the top window.
  const url = `${serviceUrl}/viewer-page.html`;
  const hash = `#${window.devicePixelRatio}`;
  let attempt = 0;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let hasSentMessage = false;
  const load = (from: string) => {
    if (hasSentMessage) return;
    attempt += 1;
    frame.src = from + hash;
    // A new query forces a reload: with the same URL, the browser might only look for the hash in the current page.
    retry = setTimeout(() => load(`${url}?attempt=${attempt}`), attempt * LOAD_TIMEOUT_MS);
  };
  // Sandboxed against malicious files: the page gets an opaque origin and can only exchange messages with the app.
  frame.setAttribute('sandbox', 'allow-scripts');
  frame.style.cssText = 'border:0;width:100%;height:100%;display:block';

  const post = (message: ToPage) => frame.contentWindow?.postMessage(message, '*', findBuffers(message));
  let bufferedMessages: FromPage[] = [];
  let receiver: Receiver | undefined;
  const handleMessage = (event: MessageEvent) => {
    if (event.source !== frame.contentWindow) return;
    hasSentMessage = true;
    if (receiver) receiver(event.data, post);
    else bufferedMessages.push(event.data);
  };
  frame.addEventListener('load', () => {
    clearTimeout(retry);
    // The URL stays the same, so a page that is merely slow to start isn't reloaded.
    retry = setTimeout(() => load(url), FIRST_MESSAGE_TIMEOUT_MS);
  });
  window.addEventListener('message', handleMessage);
  load(url);
  parent.appendChild(frame);

  return {
    frame,
    listen(given) {
      receiver = given;
      for (const message of bufferedMessages) given(message, post);
      bufferedMessages = [];
    },
    stop() {
      clearTimeout(retry);
      window.removeEventListener('message', handleMessage);
    },
  };
}

function startPreparedPage() {
  const canMove = 'moveBefore' in Element.prototype;
  if (preparedPage || !canMove || isPreparationPaused) return;
  const holder = document.createElement('div');
  holder.style.cssText = 'position:fixed;inset:0;z-index:-1;visibility:hidden;pointer-events:none';
  holder.inert = true;
  document.body.appendChild(holder);
  preparedPage = startPage(holder);
}

/**
 * Starts a viewer page with its PDF engine before the user chooses a document. The next `PageFrame` takes it over.
 * Returns false: unlike on phones, the page needs no screen.
 */
export function preparePageFrame(_isDocumentNext?: boolean) {
  startPreparedPage();
  return false;
}

/** Only phones start a page in the viewer's screen. */
export const PreparedPage = (_props: PreparedPageProps) => null;

function prepareNextPage(delay: number) {
  clearTimeout(nextPageTimer);
  nextPageTimer = setTimeout(() => {
    isPreparationPaused = false;
    startPreparedPage();
  }, delay);
}

function claimPreparedPage(container: Element): RunningPage {
  const page = preparedPage;
  if (!page) return startPage(container);
  preparedPage = undefined;
  const holder = page.frame.parentElement;
  // `moveBefore` is the only way to move an iframe without reloading it.
  container.moveBefore(page.frame, null);
  holder?.remove();
  return page;
}

export function PageFrame({ isHidden, onMessage }: PageFrameProps) {
  const container = useRef<View>(null);
  const receive = useRef(onMessage);
  receive.current = onMessage;

  useLayoutEffect(() => {
    const parent = container.current as unknown as Element;
    const page = claimPreparedPage(parent);
    page.frame.title = isHidden ? 'Files in the background' : 'Document';
    page.frame.inert = !!isHidden;
    isPreparationPaused = true;
    clearTimeout(nextPageTimer);
    let isLoaded = false;
    page.listen((message, post) => {
      isLoaded ||= isHidden ? message.type === 'result' : isDocumentLoaded(message);
      if (isLoaded) prepareNextPage(IDLE_MS);
      receive.current(message, post);
    });
    return () => {
      page.stop();
      page.frame.remove();
      prepareNextPage(0);
    };
  }, [isHidden]);

  return <View ref={container} style={styles.fill} />;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
