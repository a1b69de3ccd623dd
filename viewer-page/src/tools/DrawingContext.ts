import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationStyle } from '../annotations/annotationStyle';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';

export interface DrawingContext {
  editor: AnnotationEditor;
  /** Returns the style of the active tool. */
  style(): AnnotationStyle;
  /** Shows an unfinished annotation. */
  preview(page: PageInfo, element: XfdfElement): void;
  /** Hides an annotation without deleting it. */
  hide(page: PageInfo, name: string): void;
  endPreview(page: PageInfo, name: string): void;
}
