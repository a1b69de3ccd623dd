import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationStore } from '../annotations/AnnotationStore';
import type { AnnotationStyle } from '../annotations/annotationStyle';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import type { Signal } from '../Signal';
import type { PageLayers } from '../view/PageLayers';

export interface DrawingContext {
  editor: AnnotationEditor;
  /** Returns the style of the active tool. */
  style(): AnnotationStyle;
  /** Shows an unfinished annotation. */
  preview(page: PageInfo, element: XfdfElement): void;
  /** Hides an annotation without deleting it. */
  hide(page: PageInfo, name: string): void;
  endPreview(page: PageInfo, name: string): void;
  /** Shows or hides the button that finishes a drawing with several corners. */
  showDone(isDrawing: boolean): void;
}

export interface DrawingParts {
  store: AnnotationStore;
  editor: AnnotationEditor;
  layers: PageLayers;
}

interface ToolState {
  readonly style: AnnotationStyle;
  readonly isDrawing: Signal<boolean>;
}

export const createDrawingContext = (state: ToolState, { store, editor, layers }: DrawingParts): DrawingContext => ({
  editor,
  style: () => state.style,
  preview: (page, element) => layers.preview(page, element),
  hide(page, name) {
    store.renderInViewer(name);
    layers.hide(page, name);
  },
  endPreview(page, name) {
    store.renderInEngine(name);
    layers.endPreview(page, name);
  },
  showDone(isDrawing) {
    state.isDrawing.value = isDrawing;
  },
});
