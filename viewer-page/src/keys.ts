/*
 * Handles the keyboard shortcuts of the whole window in a single `keydown` listener. Keys pressed
 * in inputs, text areas and selects are left alone. Otherwise the first matching branch decides,
 * so one press triggers at most one action.
 */
import type { AnnotationEditor } from './annotations/AnnotationEditor';
import type { Panels } from './chrome/Panels';
import type { Permissions } from './Permissions';
import type { AnnotationSelection } from './selection/AnnotationSelection';
import type { ToolBox } from './tools/ToolBox';
import type { PointerInput } from './view/PointerInput';
import type { Viewport } from './view/Viewport';

interface Parts {
  editor: AnnotationEditor;
  annotationSelection: AnnotationSelection;
  tools: ToolBox;
  panels: Panels;
  permissions: Permissions;
  pointers: PointerInput;
  viewport: Viewport;
}

const isTyping = ({ target }: KeyboardEvent) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement || target instanceof HTMLSelectElement;

export function listenToKeys(parts: Parts) {
  const { editor, annotationSelection, tools, panels, permissions, pointers, viewport } = parts;
  window.addEventListener('keydown', (event) => {
    if (isTyping(event)) return;
    // Shift turns "z" into "Z", so without lower case Ctrl+Shift+Z would miss the redo branch.
    const key = event.key.toLowerCase();
    const isCommand = event.ctrlKey || event.metaKey;
    // Without the right to annotate, these keys match no branch and keep the browser's default.
    if (isCommand && (key === 'z' || key === 'y') && permissions.canAnnotate) {
      event.preventDefault();
      if (key === 'y' || event.shiftKey) editor.redo();
      else editor.undo();
    } else if (isCommand && key === 'f') {
      event.preventDefault();
      panels.open('search');
    } else if (key === 'enter' && event.target === viewport.element && !event.repeat) {
      event.preventDefault();
      pointers.tapMiddle();
    } else if (key === 'escape') {
      // Escape works in steps: it drops the selection first, and puts the tool down only if
      // nothing is selected.
      if (annotationSelection.name.value) annotationSelection.select(undefined);
      else tools.choose(undefined);
    } else if (key === 'delete' || key === 'backspace') {
      const { annotation } = annotationSelection;
      if (annotation && editor.canChange(annotation)) editor.remove([annotation.name]);
    }
  });
}
