/*
 * Shows the packaged viewer page in a web view and exchanges messages with it as text. `PageFrame`
 * waits for the page's local address, then draws `RunningPage` under a key from
 * `useWebViewRecovery`. What the page says enters through `channel.receiveText`, and answers leave
 * as injected script.
 */
import { useAssets } from 'expo-asset';
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import type { FromPage } from '@/viewer-bridge/document-view/messages';
import type { PageFrameProps } from './PageFrame.types';
import { createTextChannel } from './pageTextChannel';
import { useWebViewRecovery } from './useWebViewRecovery';

/** A web view can't be moved to another parent, so there is nothing to take over: each starts by itself. */
export function preparePageFrame() {}

interface RunningPageProps extends PageFrameProps {
  address: string;
  crashHandlers: ReturnType<typeof useWebViewRecovery>['crashHandlers'];
}

function RunningPage({ address, onMessage, crashHandlers }: RunningPageProps) {
  const view = useRef<WebView>(null);
  // The channel is made once, so it reads the handler through this ref and reaches the one from
  // the latest render.
  const receive = useRef(onMessage);
  receive.current = onMessage;
  // `JSON.stringify` turns the text into a script literal, so quotes and line breaks in it can't
  // end the call early: `a"b` is injected as `receiveFromApp("a\"b");true`.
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
      // Android would draw the page's letters in the size that the person has set, away from their places.
      textZoom={100}
      overScrollMode="never"
      bounces={false}
      onMessage={({ nativeEvent }) => channel.receiveText(nativeEvent.data)}
      {...crashHandlers}
    />
  );
}

export function PageFrame({ onMessage }: PageFrameProps) {
  const [assets] = useAssets([require('../../build/viewer-page.html')]);
  const address = assets?.[0].localUri;
  const { reloadKey, crashHandlers } = useWebViewRecovery();
  if (!address) return null;
  // A changed key mounts a new web view together with a new channel.
  return <RunningPage key={reloadKey} address={address} onMessage={onMessage} crashHandlers={crashHandlers} />;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
