import Quill from 'quill/core';
import Bold from 'quill/formats/bold';
import Italic from 'quill/formats/italic';
import List from 'quill/formats/list';
import Strike from 'quill/formats/strike';
import Underline from 'quill/formats/underline';
import type { ChangeStep, EditorCommand, EditorMessage } from '../editorMessages';

// Everything else that is typed, pasted or stored loses its markup here: links and pictures become text or nothing.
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
    /** Called by the page once its elements are there. */
    startEditor(element: HTMLElement, options: EditorOptions): void;
  }
}

function tell(message: EditorMessage) {
  const text = JSON.stringify(message);
  if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(text);
  else window.parent.postMessage(text, '*');
}

let choice: 'none' | 'offered' | 'begun' = 'none';

const choiceKey = (key: string) => ({
  key,
  handler() {
    const isMeant = key === 'Enter' ? choice === 'begun' : choice !== 'none';
    if (isMeant) {
      choice = 'begun';
      tell({ type: 'choice-key', data: { key } });
    }
    return !isMeant;
  },
});

const escapeKey = {
  key: 'Escape',
  handler() {
    if (choice === 'none') tell({ type: 'escape', data: undefined });
    else tell({ type: 'choice-key', data: { key: 'Escape' } });
  },
};

const keyboard = {
  bindings: {
    escape: escapeKey,
    // Without the editor's own, Tab leads to the next control instead of writing a tab.
    tab: { key: 'Tab', handler: () => true },
    up: choiceKey('ArrowUp'),
    down: choiceKey('ArrowDown'),
    enter: choiceKey('Enter'),
  },
};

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
  const quill = new Quill(element, { placeholder, modules: { keyboard } });
  const { root } = quill;
  root.setAttribute('role', 'textbox');
  root.setAttribute('aria-multiline', 'true');
  root.setAttribute('aria-label', placeholder);

  // Where a format has just been chosen, the cursor stands on a character without width.
  const getHtml = () => root.innerHTML.replaceAll('\uFEFF', '');
  const tellFormats = followFormats(quill);
  quill.on('text-change', (delta, _earlier, source) => {
    tell({ type: 'text-change', data: { delta: { ops: delta.ops as ChangeStep[] }, source, text: quill.getText() } });
    tell({ type: 'html-change', data: { html: getHtml() } });
    tellFormats();
  });
  quill.on('selection-change', (range, earlier) => {
    tell({ type: 'selection-change', data: { range } });
    if (!range || !earlier) tell({ type: range ? 'focus' : 'blur', data: undefined });
    tellFormats();
  });

  const own: Record<string, (...given: never[]) => unknown> = {
    getHtml,
    offerChoice: (isOffered: boolean) => {
      choice = isOffered ? 'offered' : 'none';
    },
    setPlaceholder: (text: string) => {
      root.dataset.placeholder = text;
    },
    dangerouslyPasteHTML: (index: number, html: string) => quill.clipboard.dangerouslyPasteHTML(index, html),
  };
  const operations = quill as unknown as typeof own;

  window.addEventListener('message', ({ source, data }) => {
    if (source && source !== window.parent) return;
    const { command, given, key } = JSON.parse(data) as EditorCommand;
    const answer = command in own ? own[command](...(given as never[])) : operations[command](...(given as never[]));
    tell({ type: 'answer', key, data: answer });
    // A format chosen for what is typed next changes neither text nor selection.
    tellFormats();
  });
};
