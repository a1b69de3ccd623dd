import type { MarkEditor } from '../annotations/MarkEditor';
import type { MarkStyle } from '../annotations/markStyle';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageFacts } from '../engine/protocol';

/** What the tools that draw need from around them. */
export interface DrawingContext {
  editor: MarkEditor;
  /** The style chosen for the tool in hand. */
  style(): MarkStyle;
  /** Shows a mark that isn't finished. */
  preview(page: PageFacts, element: XfdfElement): void;
  /** Takes a mark out of sight while it is still there. */
  hide(page: PageFacts, name: string): void;
  endPreview(page: PageFacts, name: string): void;
}
