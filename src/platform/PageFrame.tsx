import { useAssets } from 'expo-asset';
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';
import type { PageFrameProps } from './PageFrame.types';
import { createTextReceiver, toTexts } from './pageTextChannel';

/** A web view can't be moved to another parent, so there is nothing to take over: each starts by itself. */
export function preparePageFrame() {}

export function PageFrame({ onMessage }: PageFrameProps) {
  const [assets] = useAssets([require('../../build/viewer-page.html')]);
  const address = assets?.[0].localUri;
  const view = useRef<WebView>(null);
  const [start, setStart] = useState(0);
  const restart = () => setStart((count) => count + 1);

  const receive = useRef(onMessage);
  receive.current = onMessage;
  const [receiveText] = useState(() => createTextReceiver((message) => receive.current(message as FromPage, post)));
  const post = (message: ToPage) => {
    for (const text of toTexts(message)) {
      view.current?.injectJavaScript(`receiveFromApp(${JSON.stringify(text)});true`);
    }
  };

  if (!address) return null;
  return (
    <WebView
      key={start}
      ref={view}
      source={{ uri: address }}
      style={styles.fill}
      originWhitelist={['file://*']}
      allowFileAccess
      allowingReadAccessToURL={address}
      setSupportMultipleWindows={false}
      hideKeyboardAccessoryView
      overScrollMode="never"
      bounces={false}
      onMessage={({ nativeEvent }) => receiveText(nativeEvent.data)}
      // The system ends pages in the background when memory is short.
      onContentProcessDidTerminate={restart}
      onRenderProcessGone={restart}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
