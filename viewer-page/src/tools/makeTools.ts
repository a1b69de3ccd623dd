/*
 * Wires the annotation and redaction tools to the parts they work on, and hands them out as a
 * table of factories keyed by tool name. One drawing context, built when makeTools runs, is shared
 * by the tools that draw or erase. It joins the editor, the page layers and the store, so that a
 * tool needs a single object for previews, hiding and cleaning up. The redaction tools work on the
 * redaction part instead, and the stamp and signature tools get the whole parts object. No tool
 * exists until its entry is called.
 */
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationStore } from '../annotations/AnnotationStore';
import type { AnnotationStyle } from '../annotations/annotationStyle';
import type { Redaction } from '../redaction/Redaction';
import type { Signal } from '../Signal';
import type { PageTexts } from '../text/PageTexts';
import type { PageLayers } from '../view/PageLayers';
import type { DrawingContext } from './DrawingContext';
import { createEraserTool } from './eraserTool';
import { createInkTool } from './inkTool';
import { createMarkupTool } from './markupTool';
import { createDateTool, createNoteTool, createTextTool } from './placingTools';
import { createPolygonTool } from './polygonTools';
import { createAreaRedactionTool, createTextRedactionTool } from './redactionTools';
import {
  createArrowTool,
  createCheckMarkTool,
  createCrossTool,
  createEllipseTool,
  createLineTool,
  createRectangleTool,
} from './shapeTools';
import { createSignatureTool, createStampTool, type ImageToolParts } from './stampTools';
import type { TextEditing } from './TextEditing';
import type { Tool } from './Tool';

/**
 * Extends the parts of the image tools, so the same object can be passed on whole to the stamp and
 * signature factories. The toasts used below come from there too.
 */
export interface ToolParts extends ImageToolParts {
  store: AnnotationStore;
  editor: AnnotationEditor;
  layers: PageLayers;
  texts: PageTexts;
  textEditing: TextEditing;
  redaction: Redaction;
}

interface ToolState {
  readonly style: AnnotationStyle;
  readonly isDrawing: Signal<boolean>;
}

/** Creates each tool on first use. The keys are the names that toolbars use. */
export function makeTools(state: ToolState, parts: ToolParts): Record<string, () => Tool> {
  const { store, editor, layers, texts, textEditing } = parts;
  const onDrawing = (isDrawing: boolean) => {
    state.isDrawing.value = isDrawing;
  };
  const context: DrawingContext = {
    editor,
    // Read through a function, so that a tool gets the style that is current when it builds an
    // element. A copied value would stay as it was when the table was made.
    style: () => state.style,
    preview: (page, element) => layers.preview(page, element),
    // Rendering moves to the viewer before the layer hides the annotation. endPreview moves it
    // back to the engine, so a tool that hides an annotation has to end its preview under the same
    // name.
    hide(page, name) {
      store.renderInViewer(name);
      layers.hide(page, name);
    },
    endPreview(page, name) {
      store.renderInEngine(name);
      layers.endPreview(page, name);
    },
  };
  // Calling an entry twice runs its factory twice. State such as the corners of an unfinished
  // polygon lives inside the tool, so a caller has to hold on to the tool while it is in use.
  return {
    AnnotationEraserTool: () => createEraserTool(store, context),
    AnnotationCreateTextHighlight: () => createMarkupTool('highlight', texts, context, parts.toasts),
    AnnotationCreateTextUnderline: () => createMarkupTool('underline', texts, context, parts.toasts),
    AnnotationCreateTextSquiggly: () => createMarkupTool('squiggly', texts, context, parts.toasts),
    AnnotationCreateTextStrikeout: () => createMarkupTool('strikeout', texts, context, parts.toasts),
    AnnotationCreateFreeHand: () => createInkTool(context),
    AnnotationCreateFreeText: () => createTextTool(textEditing, context),
    AnnotationCreateFreeTextDate: () => createDateTool(context),
    AnnotationCreateSticky: () => createNoteTool(context),
    AnnotationCreateRectangle: () => createRectangleTool(context),
    AnnotationCreateEllipse: () => createEllipseTool(context),
    AnnotationCreateLine: () => createLineTool(context),
    AnnotationCreateArrow: () => createArrowTool(context),
    AnnotationCreatePolyline: () => createPolygonTool(context, { name: 'polyline', onDrawing }),
    AnnotationCreatePolygon: () => createPolygonTool(context, { name: 'polygon', onDrawing }),
    AnnotationCreatePolygonCloud: () =>
      createPolygonTool(context, { name: 'polygon', attributes: { style: 'cloudy', intensity: '1' }, onDrawing }),
    AnnotationCreateCheckMark: () => createCheckMarkTool(context),
    AnnotationCreateCross: () => createCrossTool(context),
    AnnotationCreateRedaction: () => createAreaRedactionTool(parts.redaction),
    AnnotationCreateRedactionText: () => createTextRedactionTool(parts.redaction, texts, parts.toasts),
    AnnotationCreateStamp: () => createStampTool(parts),
    AnnotationCreateSignature: () => createSignatureTool(parts),
  };
}
