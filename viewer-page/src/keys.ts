import type { MarkEditor } from './annotations/MarkEditor';
import type { Panels } from './chrome/Panels';
import type { Rights } from './Rights';
import type { MarkSelection } from './selection/MarkSelection';
import type { ToolBox } from './tools/ToolBox';

interface Parts {
  editor: MarkEditor;
  markSelection: MarkSelection;
  tools: ToolBox;
  panels: Panels;
  rights: Rights;
}

const isTyping = ({ target }: KeyboardEvent) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement || target instanceof HTMLSelectElement;

export function listenToKeys({ editor, markSelection, tools, panels, rights }: Parts) {
  window.addEventListener('keydown', (event) => {
    if (isTyping(event)) return;
    const key = event.key.toLowerCase();
    const isCommand = event.ctrlKey || event.metaKey;
    if (isCommand && (key === 'z' || key === 'y') && rights.mayMark) {
      event.preventDefault();
      if (key === 'y' || event.shiftKey) editor.redo();
      else editor.undo();
    } else if (isCommand && key === 'f') {
      event.preventDefault();
      panels.open('search');
    } else if (key === 'escape') {
      if (markSelection.name.value) markSelection.select(undefined);
      else tools.choose(undefined);
    } else if (key === 'delete' || key === 'backspace') {
      const { mark } = markSelection;
      if (mark && editor.mayChange(mark)) editor.remove([mark.name]);
    }
  });
}
