import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';
import { serviceAddress } from './configuration';
import type { PageFrameProps } from './PageFrame.types';
import { findBuffers } from './pageTextChannel';

type Receiver = PageFrameProps['onMessage'];

interface RunningPage {
  frame: HTMLIFrameElement;
  /** Gives the receiver everything that the page said so far and says from now on. */
  listen(receiver: Receiver): void;
  stop(): void;
}

/** A document that shows still has things to draw. */
const NEXT_PAGE_DELAY_MS = 3000;

/** The page speaks as soon as it runs. What has loaded without a word is the browser's notice of a failure. */
const FIRST_MESSAGE_TIMEOUT_MS = 2000;

/** Some browsers don't even tell that such a notice has loaded. */
const LOAD_TIMEOUT_MS = 20_000;

let preparedPage: RunningPage | undefined;

/** A second engine that starts beside the one just taken would hold up its document. */
let isPreparationPaused = false;
let nextPageTimer: ReturnType<typeof setTimeout> | undefined;

function startPage(parent: Element): RunningPage {
  const frame = document.createElement('iframe');
  // Emulated devices tell only the outermost window how fine their screen is.
  const address = `${serviceAddress}/viewer-page.html`;
  const place = `#${window.devicePixelRatio}`;
  let attempt = 0;
  let retry: ReturnType<typeof setTimeout> | undefined;
  let hasSentMessage = false;
  const load = (from: string) => {
    if (hasSentMessage) return;
    attempt += 1;
    frame.src = from + place;
    // Under the same address, a browser may only look for a place in the page that it shows.
    retry = setTimeout(() => load(`${address}?attempt=${attempt}`), attempt * LOAD_TIMEOUT_MS);
  };
  // No way out for a hostile file: the page has an origin of its own and reaches nothing but its messages.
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
    // The same address again: a page that is merely slow to speak isn't disturbed by it.
    retry = setTimeout(() => load(address), FIRST_MESSAGE_TIMEOUT_MS);
  });
  window.addEventListener('message', handleMessage);
  load(address);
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

/** Has a page with its engine running before a document is chosen; the next frame drawn takes it over. */
export function preparePageFrame() {
  const canMove = 'moveBefore' in Element.prototype;
  if (preparedPage || !canMove || isPreparationPaused) return;
  const holder = document.createElement('div');
  holder.style.cssText = 'position:fixed;inset:0;z-index:-1;visibility:hidden;pointer-events:none';
  holder.inert = true;
  document.body.appendChild(holder);
  preparedPage = startPage(holder);
}

function prepareNextPage(delay: number) {
  clearTimeout(nextPageTimer);
  nextPageTimer = setTimeout(() => {
    isPreparationPaused = false;
    preparePageFrame();
  }, delay);
}

const isDocumentShown = (message: FromPage) => message.type === 'event' && 'onDocumentLoaded' in message.event;

function claimPreparedPage(place: Element): RunningPage {
  const page = preparedPage;
  if (!page) return startPage(place);
  preparedPage = undefined;
  const holder = page.frame.parentElement;
  // Unlike every other way of moving a frame, this one doesn't load it again.
  place.moveBefore(page.frame, null);
  holder?.remove();
  return page;
}

export function PageFrame({ isHidden, onMessage }: PageFrameProps) {
  const place = useRef<View>(null);
  const receive = useRef(onMessage);
  receive.current = onMessage;

  useLayoutEffect(() => {
    const parent = place.current as unknown as Element;
    const page = claimPreparedPage(parent);
    page.frame.title = isHidden ? 'Files in the background' : 'Document';
    page.frame.inert = !!isHidden;
    isPreparationPaused = true;
    clearTimeout(nextPageTimer);
    page.listen((message, post) => {
      if (isHidden ? message.type === 'result' : isDocumentShown(message)) prepareNextPage(NEXT_PAGE_DELAY_MS);
      receive.current(message, post);
    });
    return () => {
      page.stop();
      page.frame.remove();
      prepareNextPage(0);
    };
  }, [isHidden]);

  return <View ref={place} style={styles.fill} />;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
