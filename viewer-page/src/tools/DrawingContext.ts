import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationStyle } from '../annotations/annotationStyle';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';

/** What the tools that draw need from around them. */
export interface DrawingContext {
  editor: AnnotationEditor;
  /** The style chosen for the tool in hand. */
  style(): AnnotationStyle;
  /** Shows a mark that isn't finished. */
  preview(page: PageInfo, element: XfdfElement): void;
  /** Takes a mark out of sight while it is still there. */
  hide(page: PageInfo, name: string): void;
  endPreview(page: PageInfo, name: string): void;
}
