import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { WebPageProps } from './WebPage.types';

export function WebPage({ url, title, onMessage, onLoaded }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  // An iframe's current URL can't be read, so the first origin that sends a message counts as the page's own.
  const ownOrigin = useRef<string | undefined>(undefined);
  const hear = useEffectEvent(({ source, origin, data }: MessageEvent) => {
    if (source !== frame.current?.contentWindow) return;
    ownOrigin.current ??= origin;
    onMessage(String(data), origin, origin === ownOrigin.current);
  });
  useLayoutEffect(() => {
    const listen = (event: MessageEvent) => hear(event);
    window.addEventListener('message', listen);
    return () => window.removeEventListener('message', listen);
  }, []);
  return <iframe ref={frame} title={title} src={url} onLoad={onLoaded} style={fill} />;
}

const fill = { border: 0, width: '100%', height: '100%' };
