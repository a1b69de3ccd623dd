/*
 * Shows a web page without stored data and passes on its messages with their origin.
 */
import { useState } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './WebPage.types';

/**
 * `new URL` throws on an address it can't parse, so such a one yields an empty origin.
 */
const originOf = (address: string) => (URL.canParse(address) ? new URL(address).origin : '');

/** A page of the service, which keeps nothing from one opening to the next. */
export function WebPage({ address, onMessage, onLoaded, correctAddress }: WebPageProps) {
  const [correction, setCorrection] = useState<string>();
  return (
    <WebView
      source={{ uri: correction ?? address }}
      incognito
      cacheEnabled={false}
      onLoadEnd={onLoaded}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data, originOf(nativeEvent.url))}
      onShouldStartLoadWithRequest={({ url }) => {
        // Refuses the load and opens the corrected address instead, which `correctAddress` must
        // then return unchanged to be let through.
        const corrected = correctAddress(url);
        if (corrected !== url) setCorrection(corrected);
        return corrected === url;
      }}
    />
  );
}
