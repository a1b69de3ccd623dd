import { useAssets } from 'expo-asset';
import { totalMemory } from 'expo-device';
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { WebView } from 'react-native-webview';
import type { FromPage } from '@/viewer-bridge/document-view/messages';
import { getAppState } from '../appState';
import { ObservableValue, useObservable } from '../basics/observableValue';
import { useKeepInWindow } from './CoveredScreens';
import { DOCUMENT_TOO_LARGE, isDocumentLoaded, type PageFrameProps } from './PageFrame.types';
import { type PageSlot, PageSlotContext, type PreparedPageProps } from './PageSlot';
import { createTextChannel } from './pageTextChannel';
import { useWebViewRecovery } from './useWebViewRecovery';

/** True while a page should run before its document is known. */
const isPageWanted = new ObservableValue(false);

/** In bytes. Phones with less memory start a page only when a document opens. */
const MIN_MEMORY = 3e9;

/**
 * Starts a page in the `PreparedPage` of the viewer's screen. Returns true, because that screen must exist for it: a
 * web view can't be moved to another parent.
 */
export function preparePageFrame(isDocumentNext = false) {
  if (isDocumentNext || (totalMemory ?? MIN_MEMORY) >= MIN_MEMORY) isPageWanted.set(true);
  return true;
}

interface RunningPageProps extends PageProps {
  url: string;
  crashHandlers: ReturnType<typeof useWebViewRecovery>['crashHandlers'];
}

function RunningPage({ url, isWaiting, isCovered, onMessage, crashHandlers }: RunningPageProps) {
  const view = useRef<WebView>(null);
  useKeepInWindow(!isWaiting);
  useEffect(() => {
    if (!isWaiting) view.current?.injectJavaScript(`document.documentElement.inert=${!!isCovered};true`);
  }, [isWaiting, isCovered]);
  const receive = useRef(onMessage);
  receive.current = onMessage;
  const [channel] = useState(() => {
    const toPage = createTextChannel(
      (text, isPlain) =>
        view.current?.injectJavaScript(`receiveFromApp(${isPlain ? `'${text}'` : JSON.stringify(text)});true`),
      (message) => receive.current(message as FromPage, toPage.post),
    );
    return toPage;
  });

  return (
    <WebView
      ref={view}
      source={{ uri: url }}
      style={styles.fill}
      originWhitelist={['file://*']}
      allowFileAccess
      allowingReadAccessToURL={url}
      setSupportMultipleWindows={false}
      hideKeyboardAccessoryView
      // Lets a tap on a button open the keyboard, such as for the search field, which gets the focus a moment later.
      keyboardDisplayRequiresUserAction={false}
      // Ignores Android's font size setting, which would shift the text away from its position on the page.
      textZoom={100}
      overScrollMode="never"
      bounces={false}
      onMessage={({ nativeEvent }) => channel.receiveText(nativeEvent.data)}
      {...crashHandlers}
    />
  );
}

/** After this many crashes without a loaded document between them, the document is the cause. */
const MAX_CRASHES = 2;

interface PageProps extends PageFrameProps {
  /** True until the page has a document. */
  isWaiting?: boolean;
  /** True while another screen covers the page. The keyboard then can't reach it, although it stays in the window. */
  isCovered?: boolean;
}

function Page({ isHidden, isWaiting, isCovered, onMessage }: PageProps) {
  const [assets] = useAssets([require('../../../build/viewer-page.html')]);
  const url = assets?.[0].localUri;
  const crashCount = useRef(0);
  const { reloadKey, crashHandlers } = useWebViewRecovery(() => {
    if (isWaiting) {
      // The system needs the memory, so the next page starts together with the next document.
      isPageWanted.set(false);
      return false;
    }
    // In the background, the system frees memory for other apps.
    if (isHidden || getAppState() === 'background') return true;
    crashCount.current += 1;
    if (crashCount.current < MAX_CRASHES) return true;
    onMessage({ type: 'event', event: { onDocumentError: DOCUMENT_TOO_LARGE } }, () => {});
    return false;
  });
  if (!url) return null;
  return (
    <RunningPage
      key={reloadKey}
      url={url}
      isWaiting={isWaiting}
      isCovered={isCovered}
      onMessage={(message, post) => {
        if (isDocumentLoaded(message)) crashCount.current = 0;
        onMessage(message, post);
      }}
      crashHandlers={crashHandlers}
    />
  );
}

/** Contains the page for the `PageFrame` that uses the slot, and starts it earlier after `preparePageFrame`. */
export function PreparedPage({ slot, style, isCovered }: PreparedPageProps) {
  const { page, receiver } = useObservable(slot.state);
  const isWanted = useObservable(isPageWanted);
  useEffect(() => {
    if (receiver) isPageWanted.set(false);
  }, [receiver]);
  if (!receiver && !isWanted) return null;
  return (
    <View style={[StyleSheet.absoluteFill, style]}>
      <Page
        key={page}
        isWaiting={!receiver}
        isCovered={isCovered}
        onMessage={(...message) => slot.receive(page, ...message)}
      />
    </View>
  );
}

function PageInSlot({ slot, onMessage }: PageFrameProps & { slot: PageSlot }) {
  const receive = useRef(onMessage);
  receive.current = onMessage;
  useLayoutEffect(() => slot.claim((...message) => receive.current(...message)), [slot]);
  return null;
}

export function PageFrame(props: PageFrameProps) {
  const slot = useContext(PageSlotContext);
  return slot ? <PageInSlot slot={slot} {...props} /> : <Page {...props} />;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
