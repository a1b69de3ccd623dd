/*
 * Shows HTML in a sandboxed iframe and exchanges messages with it through the window.
 */
import { useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import type { HtmlFrameProps } from './HtmlFrame.types';

export function HtmlFrame({ html, title, onMessage, onLoad, ref }: HtmlFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const hear = useEffectEvent(({ source, data }: MessageEvent) => {
    // The window also receives messages from other sources, so only those of this frame are passed
    // on.
    if (source === frame.current?.contentWindow) onMessage(data);
  });

  useLayoutEffect(() => {
    const listen = (event: MessageEvent) => hear(event);
    window.addEventListener('message', listen);
    return () => window.removeEventListener('message', listen);
  }, []);
  useImperativeHandle(
    ref,
    () => ({
      // Without `allow-same-origin` the sandboxed page has an opaque origin, which no target but
      // '*' matches.
      post: (text) => frame.current?.contentWindow?.postMessage(text, '*'),
      focus: () => frame.current?.focus(),
    }),
    [],
  );

  return <iframe ref={frame} title={title} srcDoc={html} sandbox="allow-scripts" onLoad={onLoad} style={fill} />;
}

const fill = { display: 'block', border: 0, width: '100%', height: '100%' };
