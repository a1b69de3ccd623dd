import { useImperativeHandle, useRef } from 'react';
import { StyleSheet, TextInput } from 'react-native';
import { WebView } from 'react-native-webview';
import { isAndroid } from '../platformInfo';
import type { HtmlFrameProps } from './HtmlFrame.types';
import { useWebViewRecovery } from './useWebViewRecovery';

/** An empty whitelist: links and redirects can't leave the page. */
const nowhere: string[] = [];

export function HtmlFrame({ html, onMessage, onLoad, ref }: HtmlFrameProps) {
  const view = useRef<WebView>(null);
  const keyboardOpener = useRef<TextInput>(null);
  const { reloadKey, crashHandlers } = useWebViewRecovery();
  useImperativeHandle(
    ref,
    () => ({
      post(text) {
        const event = `new MessageEvent('message', { data: ${JSON.stringify(text)} })`;
        view.current?.injectJavaScript(`window.dispatchEvent(${event});true`);
      },
      focus() {
        keyboardOpener.current?.focus();
        view.current?.requestFocus();
      },
    }),
    [],
  );

  return (
    <>
      {/* Android doesn't open the keyboard when a web page focuses its own field. Focusing a native field first opens
          it, and it stays open. */}
      {isAndroid && <TextInput ref={keyboardOpener} style={styles.hidden} />}
      <WebView
        key={reloadKey}
        ref={view}
        {...crashHandlers}
        source={{ html }}
        originWhitelist={nowhere}
        domStorageEnabled={false}
        scrollEnabled={false}
        nestedScrollEnabled
        hideKeyboardAccessoryView
        keyboardDisplayRequiresUserAction={false}
        automaticallyAdjustContentInsets
        bounces={false}
        dataDetectorTypes="none"
        // Ignores Android's font size setting, as all other text fields do.
        textZoom={100}
        onMessage={({ nativeEvent }) => onMessage(nativeEvent.data)}
        onLoadEnd={onLoad}
        onError={({ nativeEvent }) => console.warn('WebView error: ', nativeEvent)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  hidden: { position: 'absolute', width: 0, height: 0, left: -1000, zIndex: -1 },
});
