/*
 * Describes the tools in one table: icon, label, initial style and a function that creates the
 * tool from shared parts. The names, the style controls and the initial styles are all derived
 * from this table, so a new entry appears in them without further changes. A name from a toolbar
 * has to pass isToolName before it is used as a key. After that, create gets the parts and returns
 * the tool that handles the pointer.
 */
import type { AnnotationStore } from '../annotations/AnnotationStore';
import { type AnnotationName, annotationKinds } from '../annotations/annotationKinds';
import type { AnnotationStyle, StyleControl } from '../annotations/annotationStyle';
import type { textMarkup } from '../annotations/kinds/textMarkup';
import { palette } from '../annotations/palette';
import type { IconName } from '../chrome/icons';
import type { Redaction } from '../redaction/Redaction';
import type { PageTexts } from '../text/PageTexts';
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
 * Everything a create function may ask for. Each one takes just the parts it needs, so a test or a
 * new tool can see its dependencies in its parameter list.
 */
export interface ToolParts extends ImageToolParts {
  store: AnnotationStore;
  texts: PageTexts;
  textEditing: TextEditing;
  redaction: Redaction;
  /**
   * Passed in ready-made and shared, so the drawing tools use the same editor, style and preview
   * functions.
   */
  context: DrawingContext;
}

/**
 * The optional fields have a meaning when they are left out: no `draws` means no style controls,
 * and a missing colour or width falls back to the defaults in initialStyles.
 */
interface ToolDefinition {
  icon: IconName;
  label: string;
  /** The XFDF element of what the tool draws. Its kind decides which style users can choose. */
  draws?: AnnotationName;
  /** Initial colour and width. */
  color?: keyof typeof palette;
  /**
   * Falls back to 2. Text markup starts with 1, and the two text tools start with 14.
   */
  width?: number;
  /**
   * Can be true or absent, but not false, so entries stay short and a plain check for truth is
   * enough.
   */
  isRedaction?: true;
  startsWithDialog?: true;
  create(parts: ToolParts): Tool;
}

/**
 * Returns the fields that the four text markup tools have in common. It is spread last into their
 * entries, so its fields would win over an entry's own `width` or `draws`.
 */
const markup = (draws: keyof typeof textMarkup) => ({
  draws,
  width: 1,
  // The kind that decides the style controls is also the element name that the tool creates, so
  // the two cannot differ.
  create: ({ texts, context, toasts }: ToolParts) => createMarkupTool(draws, texts, context, toasts),
});

/** Everything that differs between the tools. The keys are the names that toolbars use. */
const definitions = {
  AnnotationEraserTool: {
    icon: 'eraser',
    label: 'Eraser',
    create: ({ store, context }) => createEraserTool(store, context),
  },
  AnnotationCreateTextHighlight: {
    icon: 'highlight',
    label: 'Highlight',
    color: 'Yellow',
    ...markup('highlight'),
  },
  AnnotationCreateTextUnderline: {
    icon: 'underline',
    label: 'Underline',
    color: 'Teal',
    ...markup('underline'),
  },
  AnnotationCreateTextSquiggly: {
    icon: 'squiggly',
    label: 'Squiggly',
    color: 'Orange',
    ...markup('squiggly'),
  },
  AnnotationCreateTextStrikeout: { icon: 'strikeout', label: 'Strikeout', ...markup('strikeout') },
  AnnotationCreateFreeHand: {
    icon: 'ink',
    label: 'Free hand',
    draws: 'ink',
    // Has no colour or width of its own, and so starts in Crimson with a width of 2.
    create: ({ context }) => createInkTool(context),
  },
  AnnotationCreateFreeText: {
    icon: 'freetext',
    label: 'Text',
    draws: 'freetext',
    color: 'Dark blue',
    width: 14,
    // Gets the text editing part as well, because a tap may have to finish the text that is open.
    create: ({ textEditing, context }) => createTextTool(textEditing, context),
  },
  AnnotationCreateFreeTextDate: {
    icon: 'date',
    label: 'Date',
    draws: 'freetext',
    color: 'Dark blue',
    width: 14,
    create: ({ context }) => createDateTool(context),
  },
  AnnotationCreateSticky: {
    icon: 'sticky',
    label: 'Comment',
    draws: 'text',
    color: 'Yellow',
    create: ({ context }) => createNoteTool(context),
  },
  AnnotationCreateRectangle: {
    icon: 'square',
    label: 'Rectangle',
    draws: 'square',
    create: ({ context }) => createRectangleTool(context),
  },
  AnnotationCreateEllipse: {
    icon: 'circle',
    label: 'Ellipse',
    draws: 'circle',
    create: ({ context }) => createEllipseTool(context),
  },
  AnnotationCreateLine: {
    icon: 'line',
    label: 'Line',
    draws: 'line',
    create: ({ context }) => createLineTool(context),
  },
  AnnotationCreateArrow: {
    icon: 'arrow',
    label: 'Arrow',
    draws: 'line',
    // An arrow is a line element with an ending, so it offers the same style controls as the line
    // tool.
    create: ({ context }) => createArrowTool(context),
  },
  AnnotationCreatePolyline: {
    icon: 'polyline',
    label: 'Polyline',
    draws: 'polyline',
    create: ({ context }) => createPolygonTool(context, { name: 'polyline' }),
  },
  AnnotationCreatePolygon: {
    icon: 'polygon',
    label: 'Polygon',
    draws: 'polygon',
    create: ({ context }) => createPolygonTool(context, { name: 'polygon' }),
  },
  AnnotationCreatePolygonCloud: {
    icon: 'cloud',
    label: 'Cloud',
    draws: 'polygon',
    // Draws a polygon element like the entry above. The attributes make it cloudy, and they also
    // make createPolygonTool leave a wider frame.
    create: ({ context }) =>
      createPolygonTool(context, { name: 'polygon', attributes: { style: 'cloudy', intensity: '1' } }),
  },
  AnnotationCreateCheckMark: {
    icon: 'tick',
    label: 'Check mark',
    draws: 'tick',
    color: 'Teal',
    create: ({ context }) => createCheckMarkTool(context),
  },
  AnnotationCreateCross: {
    icon: 'cross',
    label: 'Cross',
    draws: 'cross',
    create: ({ context }) => createCrossTool(context),
  },
  AnnotationCreateStamp: { icon: 'image', label: 'Image', create: createStampTool },
  AnnotationCreateSignature: {
    icon: 'signature',
    label: 'Signature',
    startsWithDialog: true,
    create: createSignatureTool,
  },
  AnnotationCreateRedactionText: {
    icon: 'redact-text',
    label: 'Redact text',
    isRedaction: true,
    // Redaction tools do without the drawing context, and without `draws`, since they add areas to
    // the redaction and not annotations.
    create: ({ redaction, texts, toasts }) => createTextRedactionTool(redaction, texts, toasts),
  },
  AnnotationCreateRedaction: {
    icon: 'redact-area',
    label: 'Redact area',
    isRedaction: true,
    create: ({ redaction }) => createAreaRedactionTool(redaction),
  },
} satisfies Record<string, ToolDefinition>;

/**
 * Because the table is checked with `satisfies` and not given a type, its exact keys survive. With
 * a declared Record of strings, any string would be a ToolName.
 */
export type ToolName = keyof typeof definitions;

/**
 * The same object under a wider type. It lets code read `draws` or `width` for any tool, although
 * many entries do not have them.
 */
export const toolDefinitions: Record<ToolName, ToolDefinition> = definitions;

/** Toolbars can contain other names. They are ignored. */
export const isToolName = (name: string): name is ToolName => Object.hasOwn(toolDefinitions, name);

/**
 * Gives an empty list for the eraser, the image and signature tools and both redaction tools,
 * because they have no `draws`.
 */
export function styleControlsOfTool(name: ToolName): readonly StyleControl[] {
  const { draws } = toolDefinitions[name];
  return draws ? annotationKinds[draws].styleControls : [];
}

/**
 * Each tool gets an entry, even one without style controls, so a lookup by ToolName finds a style.
 * Text gets the palette's dark blue with 14, Highlight gets yellow with 1, and Rectangle gets the
 * defaults, Crimson and 2. The cast is needed because Object.fromEntries forgets the exact keys.
 */
export const initialStyles = Object.fromEntries(
  Object.entries(toolDefinitions).map(([name, { color = 'Crimson', width = 2 }]) => [
    name,
    { color: palette[color], width, opacity: 1 },
  ]),
) as Record<ToolName, AnnotationStyle>;
