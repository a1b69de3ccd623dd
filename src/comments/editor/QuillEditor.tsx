/*
 * Shows a rich text editor that runs in an HTML page of its own, and gives the parent a handle for
 * sending commands and hearing events. Once the assets arrive, the page is built from the look
 * props and put into a frame. Messages from the frame go to a single bridge, whose own messages
 * are posted back through the frame. Each load of the frame connects the bridge again with the
 * latest known text.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { passOnEscape } from '@/platform/screen/focusTrap';
import { HtmlFrame } from '@/platform/webViews/HtmlFrame';
import type { HtmlFrameHandle } from '@/platform/webViews/HtmlFrame.types';
import { ToastService } from '@/services/dialogs/toastService';
import { createHtml, type EditorAssets, type EditorStyle, loadEditorAssets } from './createHtml';
import { EditorBridge } from './EditorBridge';
import type { EditorEvents } from './editorMessages';

/** Handle for the components that show the editor. */
export type Editor = Pick<EditorBridge, 'call' | 'on'>;

export interface QuillEditorProps extends EditorStyle {
  /** Initial content. If the web view reloads, the last text typed is restored. */
  value?: string;
  autoFocus?: boolean;
  onHtmlChange?: (change: EditorEvents['html-change']) => void;
  onMentionChange?: (change: EditorEvents['mention-change']) => void;
  ref?: Ref<Editor>;
}

/** Rich text editor in its own web page. */
export function QuillEditor({ value, autoFocus, onHtmlChange, onMentionChange, ref, ...look }: QuillEditorProps) {
  const frame = useRef<HtmlFrameHandle>(null);
  const [html, setHtml] = useState<string>();
  // An effect event, so that the page takes the look props as they are when the assets arrive.
  // Later changes to them don't rebuild it.
  const create = useEffectEvent((parts: EditorAssets) => setHtml(createHtml(look, parts)));
  useEffect(() => {
    loadEditorAssets().then(
      (parts) => create(parts),
      () => ToastService.error({ msg: 'The editor could not be loaded. Please check your connection.' }),
    );
  }, []);
  const [bridge] = useState(() => new EditorBridge());
  const [editor] = useState<Editor>(() => ({
    call(command, ...given) {
      // Focuses the frame in the app first; the command then moves the focus inside the page.
      if (command === 'focus') frame.current?.focus();
      return bridge.call(command, ...given);
    },
    on: (event, handler) => bridge.on(event, handler),
  }));
  useImperativeHandle(ref, () => editor, [editor]);

  // Restored after a reload. Browsers reload the page when its position in a list changes, phones when memory runs out.
  const lastHtml = useRef<string>(undefined);
  // Starts as autoFocus and then follows the page's focus and blur events, so that a reload
  // returns the focus only to an editor that had it.
  const isTypedIn = useRef(autoFocus);
  const hearHtml = useEffectEvent((change: EditorEvents['html-change']) => onHtmlChange?.(change));
  const hearMention = useEffectEvent((change: EditorEvents['mention-change']) => onMentionChange?.(change));
  useEffect(() => {
    const stops = [
      bridge.on('html-change', (change) => {
        lastHtml.current = change.html;
        hearHtml(change);
      }),
      bridge.on('mention-change', (change) => hearMention(change)),
      bridge.on('focus', () => {
        isTypedIn.current = true;
      }),
      bridge.on('blur', () => {
        isTypedIn.current = false;
      }),
      bridge.on('escape', passOnEscape),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [bridge]);

  const start = () => {
    // Falls back to the initial value only until a first change is heard. Text that was edited or
    // emptied since then wins over it.
    bridge.connect((text) => frame.current?.post(text), lastHtml.current ?? value);
    if (isTypedIn.current) void editor.call('focus');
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
