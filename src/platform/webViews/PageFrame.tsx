import { useAssets } from 'expo-asset';
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import type { FromPage } from '@/viewer-bridge/document-view/messages';
import { getAppState } from '../appState';
import { DOCUMENT_TOO_LARGE, isDocumentLoaded, type PageFrameProps } from './PageFrame.types';
import { createTextChannel } from './pageTextChannel';
import { useWebViewRecovery } from './useWebViewRecovery';

/** Does nothing on phones: a web view can't be moved to another parent, so a prepared one couldn't be reused. */
export function preparePageFrame() {}

interface RunningPageProps extends PageFrameProps {
  address: string;
  crashHandlers: ReturnType<typeof useWebViewRecovery>['crashHandlers'];
}

function RunningPage({ address, onMessage, crashHandlers }: RunningPageProps) {
  const view = useRef<WebView>(null);
  const receive = useRef(onMessage);
  receive.current = onMessage;
  const [channel] = useState(() => {
    const toPage = createTextChannel(
      (text) => view.current?.injectJavaScript(`receiveFromApp(${JSON.stringify(text)});true`),
      (message) => receive.current(message as FromPage, toPage.post),
    );
    return toPage;
  });

  return (
    <WebView
      ref={view}
      source={{ uri: address }}
      style={styles.fill}
      originWhitelist={['file://*']}
      allowFileAccess
      allowingReadAccessToURL={address}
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

export function PageFrame({ isHidden, onMessage }: PageFrameProps) {
  const [assets] = useAssets([require('../../../build/viewer-page.html')]);
  const address = assets?.[0].localUri;
  const crashCount = useRef(0);
  const { reloadKey, crashHandlers } = useWebViewRecovery(() => {
    // In the background, the system frees memory for other apps.
    if (isHidden || getAppState() === 'background') return true;
    crashCount.current += 1;
    if (crashCount.current < MAX_CRASHES) return true;
    onMessage({ type: 'event', event: { onDocumentError: DOCUMENT_TOO_LARGE } }, () => {});
    return false;
  });
  if (!address) return null;
  return (
    <RunningPage
      key={reloadKey}
      address={address}
      onMessage={(message, post) => {
        if (isDocumentLoaded(message)) crashCount.current = 0;
        onMessage(message, post);
      }}
      crashHandlers={crashHandlers}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
