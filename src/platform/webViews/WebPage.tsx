import { useRef, useState } from 'react';
import { WebView } from 'react-native-webview';
import { useWebViewRecovery } from './useWebViewRecovery';
import type { WebPageProps } from './WebPage.types';

const originOf = (url: string) => (URL.canParse(url) ? new URL(url).origin : '');

/** Shows a page of the service, without cookies or cache from earlier visits. */
export function WebPage({ url, onMessage, onLoaded, correctUrl }: WebPageProps) {
  const [correction, setCorrection] = useState<string>();
  const ownOrigin = useRef<string | undefined>(undefined);
  const { reloadKey, crashHandlers } = useWebViewRecovery();
  return (
    <WebView
      key={reloadKey}
      {...crashHandlers}
      source={{ uri: correction ?? url }}
      incognito
      cacheEnabled={false}
      // Otherwise, Android opens links with a target of their own in a web view that is never shown.
      setSupportMultipleWindows={false}
      onLoadEnd={({ nativeEvent }) => {
        ownOrigin.current ??= originOf(nativeEvent.url);
        onLoaded();
      }}
      onMessage={({ nativeEvent }) => {
        const origin = originOf(nativeEvent.url);
        onMessage(nativeEvent.data, origin, origin === (ownOrigin.current ?? origin));
      }}
      onShouldStartLoadWithRequest={({ url: next }) => {
        const corrected = correctUrl(next);
        if (corrected !== next) {
          ownOrigin.current = originOf(corrected);
          setCorrection(corrected);
        }
        return corrected === next;
      }}
    />
  );
}
