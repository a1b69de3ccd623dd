import Quill, { Delta } from 'quill/core';
import Bold from 'quill/formats/bold';
import Italic from 'quill/formats/italic';
import List from 'quill/formats/list';
import Strike from 'quill/formats/strike';
import Underline from 'quill/formats/underline';
import type { EditorCommand, EditorMessage, TextChange, TextSpan } from '../editorMessages';
import { MentionInput } from './MentionInput';

// Registers only these formats, so that Quill removes all other markup that is typed, pasted or stored, such as links
// and images.
Quill.register({
  'formats/bold': Bold,
  'formats/italic': Italic,
  'formats/underline': Underline,
  'formats/strike': Strike,
  'formats/list': List,
});

interface EditorOptions {
  placeholder: string;
}

declare global {
  interface Window {
    ReactNativeWebView?: { postMessage(text: string): void };
    /** Called by the page once its elements exist. */
    startEditor(element: HTMLElement, options: EditorOptions): void;
  }
}

function tell(message: EditorMessage) {
  const text = JSON.stringify(message);
  if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(text);
  else window.parent.postMessage(text, '*');
}

function followFormats(quill: Quill) {
  let told = '';
  return () => {
    const range = quill.getSelection();
    if (!range) return;
    const formats = quill.getFormat(range);
    const current = JSON.stringify(formats);
    if (current !== told) tell({ type: 'format-change', data: { formats } });
    told = current;
  };
}

window.startEditor = (element, { placeholder }) => {
  const mentions = new MentionInput(tell, ({ start, end }, text) => {
    // End the keyboard's composition, which would otherwise overwrite the inserted text.
    if (quill.composition.isComposing) {
      quill.blur();
      quill.focus();
    }
    // A single change, so that Quill moves the cursor along and keeps what was typed since.
    quill.updateContents(
      new Delta()
        .retain(start)
        .insert(text)
        .delete(end - start),
    );
    quill.scrollSelectionIntoView();
  });
  const mentionKey = (key: string) => ({ key, handler: () => !mentions.press(key) });
  const bindings = {
    escape: {
      key: 'Escape',
      handler() {
        if (!mentions.press('Escape')) tell({ type: 'escape', data: undefined });
      },
    },
    // Tab moves the focus to the next control instead of inserting a tab.
    tab: { key: 'Tab', handler: () => true },
    up: mentionKey('ArrowUp'),
    down: mentionKey('ArrowDown'),
    enter: mentionKey('Enter'),
  };
  const quill = new Quill(element, { placeholder, modules: { keyboard: { bindings } } });
  const { root } = quill;
  root.setAttribute('role', 'textbox');
  root.setAttribute('aria-multiline', 'true');
  root.setAttribute('aria-label', placeholder);

  // After a format is chosen, Quill puts the cursor on a zero-width character in a `ql-cursor` element. French
  // keyboards insert non-breaking spaces, which would appear as "&nbsp;" in emails and other programs.
  const getHtml = () =>
    root.innerHTML
      .replaceAll('\uFEFF', '')
      .replaceAll('&nbsp;', ' ')
      .replace(/<span class="ql-cursor">(.*?)<\/span>/, '$1');
  let sentHtml = '';
  const sendHtml = () => {
    const html = getHtml();
    if (html !== sentHtml) tell({ type: 'html-change', data: { html } });
    sentHtml = html;
  };
  const sendFormats = followFormats(quill);
  quill.on('text-change', (delta, _earlier, source) => {
    sendHtml();
    if (source === 'user') mentions.hear({ delta: delta as TextChange, text: quill.getText() });
    sendFormats();
  });
  // Phone keyboards compose every word, and Quill only notices complete ones. Processing a part of a word could disturb
  // the keyboard, so we only do it while a mention is typed.
  root.addEventListener('input', () =>
    queueMicrotask(() => {
      if (!quill.composition.isComposing) return;
      sendHtml();
      if (!mentions.isTyped) return;
      quill.scroll.batchEnd();
      quill.scroll.batchStart();
    }),
  );
  quill.on('selection-change', (range, earlier) => {
    tell({ type: 'selection-change', data: { range } });
    if (!range || !earlier) tell({ type: range ? 'focus' : 'blur', data: undefined });
    sendFormats();
  });

  const own: Record<string, (...given: never[]) => unknown> = {
    getHtml,
    offerPeople: (emails: string[]) => mentions.offer(emails),
    writeMention: (email: string, typed: TextSpan) => mentions.write(email, typed),
    leaveMention: () => mentions.leave(),
    setPlaceholder: (text: string) => {
      root.dataset.placeholder = text;
    },
    dangerouslyPasteHTML(index: number, html: string) {
      // Keep line breaks and spaces in text. They have no meaning between the tags that other editors write.
      const isLaidOut = html.includes('\n') && /<(p|ol|ul)\b/.test(html);
      quill.clipboard.dangerouslyPasteHTML(index, isLaidOut ? html : `<pre>${html}</pre>`);
      // Remove the empty line that Quill adds after a list.
      if (/<\/[ou]l>\s*$/.test(html)) quill.deleteText(quill.getLength() - 1, 1);
      // Otherwise, undo would remove the initial text.
      quill.history.clear();
    },
  };
  const operations = quill as unknown as typeof own;

  window.addEventListener('message', ({ source, data }) => {
    if (source && source !== window.parent) return;
    const { command, given, key } = JSON.parse(data) as EditorCommand;
    const answer = command in own ? own[command](...(given as never[])) : operations[command](...(given as never[]));
    tell({ type: 'answer', key, data: answer });
    // Quill sends no event when a format is chosen for the text typed next.
    sendFormats();
  });
};
