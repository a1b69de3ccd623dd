import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { HtmlFrame } from '@/platform/HtmlFrame';
import type { HtmlFrameHandle } from '@/platform/HtmlFrame.types';
import { ToastService } from '@/services/dialogs/toastService';
import { createHtml, type EditorLook, loadPageParts, type PageParts } from './createHtml';
import { EditorBridge } from './EditorBridge';
import type { EditorEvents } from './editorMessages';

/** The editor as those who show it use it. */
export type Editor = Pick<EditorBridge, 'call' | 'on'>;

export interface QuillEditorProps extends EditorLook {
  /** What stands in it at first. */
  value?: string;
  autoFocus?: boolean;
  onTextChange?: (change: EditorEvents['text-change']) => void;
  onHtmlChange?: (change: EditorEvents['html-change']) => void;
  ref?: Ref<Editor>;
}

/** Rich text, edited in a page of its own. */
export function QuillEditor({ value, autoFocus, onTextChange, onHtmlChange, ref, ...look }: QuillEditorProps) {
  const frame = useRef<HtmlFrameHandle>(null);
  const [html, setHtml] = useState<string>();
  const create = useEffectEvent((parts: PageParts) => setHtml(createHtml(look, parts)));
  useEffect(() => {
    loadPageParts().then(
      (parts) => create(parts),
      () => ToastService.error({ msg: 'The editor could not be loaded. Please check your connection.' }),
    );
  }, []);
  const [bridge] = useState(() => new EditorBridge());
  const [editor] = useState<Editor>(() => ({
    call(command, ...given) {
      if (command === 'focus') frame.current?.focus();
      return bridge.call(command, ...given);
    },
    on: (event, handler) => bridge.on(event, handler),
  }));
  useImperativeHandle(ref, () => editor, [editor]);

  const hearText = useEffectEvent((change: EditorEvents['text-change']) => onTextChange?.(change));
  const hearHtml = useEffectEvent((change: EditorEvents['html-change']) => onHtmlChange?.(change));
  useEffect(() => {
    const stops = [
      bridge.on('text-change', (change) => hearText(change)),
      bridge.on('html-change', (change) => hearHtml(change)),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [bridge]);

  const start = () => {
    bridge.connect((text) => frame.current?.post(text));
    if (autoFocus) void editor.call('focus');
    if (value) void editor.call('dangerouslyPasteHTML', 0, value);
  };

  if (!html) return null;
  return (
    <HtmlFrame
      ref={frame}
      html={html}
      title={look.placeholder}
      onLoad={start}
      onMessage={(text) => bridge.receive(text)}
    />
  );
}
