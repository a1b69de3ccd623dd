/*
 * Converts marks between their XFDF elements and the annotation objects that the PDF engine reads
 * and writes. `markForFile` writes a standard annotation that other programs can show and puts a
 * full copy of the mark into its custom data. `markFromFile` prefers that copy while the box and
 * the date still match, and otherwise builds an element from the standard parts. Both directions
 * turn the vertical axis around, because the engine measures downwards and XFDF upwards.
 */
import {
  PdfAnnotationBorderStyle as BorderStyle,
  PdfAnnotationLineEnding as LineEnding,
  type PdfAnnotationFlagName,
  PdfAnnotationName,
  type PdfAnnotationObject,
  PdfBlendMode,
  PdfStandardFont,
  PdfTextAlignment,
  PdfVerticalAlignment,
  type Position,
  type Rect,
  PdfAnnotationSubtype as Subtype,
} from '@embedpdf/models';
import type { PageFacts } from '../engine/protocol';
import type { Box, Point } from '../view/pageSpace';
import { boxAround } from '../view/pageSpace';
import {
  boxOf,
  endsOf,
  quadsOf,
  readNumbers,
  strokesOf,
  verticesOf,
  withStrokes,
  writeBox,
  writePoints,
} from './geometry';
import { labelOf } from './markKinds';
import { fillOf, styleOf, withStyle } from './markStyle';
import { readPdfDate, writePdfDate } from './pdfDate';
import { shapesOf, smoothPoints } from './shapes';
import {
  childNamed,
  flagsOf,
  makeElement,
  readCommand,
  textOf,
  withAttributes,
  withChild,
  writeMarks,
  type XfdfElement,
} from './XfdfElement';

/** The engine measures from the upper left corner of the visible page, downwards. */
const fromEngine =
  (page: PageFacts) =>
  (point: Position): Point => ({
    x: page.left + point.x,
    y: page.bottom + page.height - point.y,
  });

/**
 * Turning the axis around swaps top and bottom, so the box is built anew from two opposite
 * corners. On a page of height 500 at the origin, a rectangle at 10, 20 with size 100 by 30
 * becomes 10, 450, 110, 480.
 */
const boxFromEngine = (page: PageFacts, { origin, size }: Rect): Box => {
  const corner = { x: origin.x + size.width, y: origin.y + size.height };
  return boxAround([origin, corner].map(fromEngine(page)));
};

/**
 * The inverse of `fromEngine`. Both must change together, or marks would move each time they are
 * saved and loaded.
 */
const toEngine =
  (page: PageFacts) =>
  (point: Point): Position => ({
    x: point.x - page.left,
    y: page.bottom + page.height - point.y,
  });

/**
 * The engine's origin is the upper left corner, hence `top` and not `bottom`.
 */
const boxToEngine = (page: PageFacts, [left, bottom, right, top]: Box): Rect => ({
  origin: toEngine(page)({ x: left, y: top }),
  size: { width: right - left, height: top - bottom },
});

/**
 * Also decides what counts as a mark: `markFromFile` returns nothing for a subtype that isn't
 * listed, unless the annotation carries a valid copy of its own.
 */
const elementNames: Partial<Record<Subtype, string>> = {
  [Subtype.TEXT]: 'text',
  [Subtype.FREETEXT]: 'freetext',
  [Subtype.LINE]: 'line',
  [Subtype.SQUARE]: 'square',
  [Subtype.CIRCLE]: 'circle',
  [Subtype.POLYGON]: 'polygon',
  [Subtype.POLYLINE]: 'polyline',
  [Subtype.HIGHLIGHT]: 'highlight',
  [Subtype.UNDERLINE]: 'underline',
  [Subtype.SQUIGGLY]: 'squiggly',
  [Subtype.STRIKEOUT]: 'strikeout',
  [Subtype.STAMP]: 'stamp',
  [Subtype.INK]: 'ink',
};

/** What this viewer adds to the annotations it writes, so that nothing of a mark is lost in files. */
interface OwnData {
  /**
   * `mark` is a command that adds the mark, as `writeMarks` returns it. `box` and `date` record
   * the state at the time of writing, for the comparison in `ownForm`.
   */
  tavix?: { mark: string; box: string; date: string };
}

/** Another program may have moved or changed the annotation since; then its standard parts count. */
function ownForm(annotation: PdfAnnotationObject, box: Box): XfdfElement | undefined {
  const own = (annotation.custom as OwnData | undefined)?.tavix;
  // An annotation without a date matches an empty `date`, which is what `markForFile` writes in
  // that case.
  if (!own || own.date !== (annotation.modified ? writePdfDate(annotation.modified) : '')) return undefined;
  const written = readNumbers(own.box);
  // The tolerance of half a point absorbs rounding. If `written` has fewer than four numbers, the
  // difference is NaN and the comparison fails, so the copy is ignored.
  if (!box.every((side, index) => Math.abs(side - written[index]) < 0.5)) return undefined;
  // An unreadable command gives undefined, and the standard parts are used.
  return readCommand(own.mark)?.marks[0];
}

/** Nothing for links, form fields and other things that aren't marks. */
export function markFromFile(name: string, annotation: PdfAnnotationObject, page: PageFacts): XfdfElement | undefined {
  const box = boxFromEngine(page, annotation.rect);
  const own = ownForm(annotation, box);
  // The copy may hold another name, but the caller's name counts.
  if (own) return withAttributes(own, { name });
  const elementName = elementNames[annotation.type as Subtype];
  if (!elementName) return undefined;
  const attributes: Record<string, string> = { name, rect: writeBox(box) };
  if (annotation.author) attributes.title = annotation.author;
  // XFDF flags are in lower case, so "noZoom" becomes "nozoom". `flagNames` reverses this on the
  // way back.
  if (annotation.flags?.length) attributes.flags = annotation.flags.join(',').toLowerCase();
  if (annotation.modified) attributes.date = writePdfDate(annotation.modified);
  if (annotation.created) attributes.creationdate = writePdfDate(annotation.created);
  if (annotation.inReplyToId) attributes.inreplyto = annotation.inReplyToId;
  const contents = annotation.contents ? [makeElement('contents', {}, annotation.contents)] : [];
  const element = withGeometry({ name: elementName, attributes, children: contents }, annotation, page);
  // The label depends on the element, so this must come after the geometry has been added.
  return withAttributes(element, { subject: annotation.subject || labelOf(element) });
}

/**
 * Adds what differs by type: points, text style or icon. Types whose geometry is only their
 * rectangle, such as squares and circles, take the default branch and only get colors.
 */
function withGeometry(element: XfdfElement, annotation: PdfAnnotationObject, page: PageFacts): XfdfElement {
  const move = fromEngine(page);
  switch (annotation.type) {
    case Subtype.HIGHLIGHT:
    case Subtype.UNDERLINE:
    case Subtype.SQUIGGLY:
    case Subtype.STRIKEOUT: {
      // The order of the corners must be the one that `quadsOf` expects: top left, top right,
      // bottom left, bottom right.
      const corners = annotation.segmentRects.flatMap((rect) => {
        const [left, bottom, right, top] = boxFromEngine(page, rect);
        return [
          [left, top],
          [right, top],
          [left, bottom],
          [right, bottom],
        ].map(([x, y]) => ({ x, y }));
      });
      return withColors(withAttributes(element, { coords: writePoints(corners, ',') }), annotation);
    }
    case Subtype.INK:
      return withColors(
        withStrokes(
          element,
          annotation.inkList.map(({ points }) => points.map(move)),
        ),
        annotation,
      );
    case Subtype.LINE: {
      const { start, end } = annotation.linePoints;
      const ends = { start: writePoints([move(start)]), end: writePoints([move(end)]) };
      return withColors(withAttributes(element, ends), annotation);
    }
    case Subtype.POLYLINE:
    case Subtype.POLYGON: {
      const vertices = makeElement('vertices', {}, writePoints(annotation.vertices.map(move)));
      return withColors({ ...element, children: [...element.children, vertices] }, annotation);
    }
    case Subtype.FREETEXT: {
      const { fontColor, fontSize, opacity } = annotation;
      // Free text bypasses `withColors`, because its color and font size belong in the default
      // style and appearance, which `withStyle` writes.
      return withStyle(element, { color: fontColor.toUpperCase(), width: fontSize, opacity });
    }
    case Subtype.TEXT: {
      const { state, stateModel, name } = annotation;
      // The lookup turns the enum value into its name. A missing or unknown icon becomes
      // "Comment".
      const icon = name === undefined ? 'Comment' : (PdfAnnotationName[name] ?? 'Comment');
      return withColors(withAttributes(element, { icon, state, statemodel: stateModel }), annotation);
    }
    default:
      return withColors(element, annotation);
  }
}

/**
 * The fields that the annotation types have in various combinations. All are optional, so
 * `withColors` can read them from any type.
 */
interface Colors {
  strokeColor?: string;
  color?: string;
  opacity?: number;
  strokeWidth?: number;
  strokeStyle?: BorderStyle;
  strokeDashArray?: number[];
  cloudyBorderIntensity?: number;
  lineEndings?: { start: LineEnding; end: LineEnding };
}

function withColors(element: XfdfElement, annotation: PdfAnnotationObject): XfdfElement {
  const colors = annotation as Colors;
  const { strokeColor, color, opacity, strokeWidth, strokeDashArray, cloudyBorderIntensity, lineEndings } = colors;
  // With a stroke color, `color` is the fill; without one, it is the main color. "transparent" and
  // a fill equal to the stroke color aren't recorded as a fill.
  const fill = strokeColor && color !== strokeColor && color?.startsWith('#') ? color : undefined;
  const isDashed = colors.strokeStyle === BorderStyle.DASHED;
  // Values that the annotation lacks are passed as undefined. A cloudy border takes precedence
  // over a dashed one, and an intensity of 0 doesn't count as cloudy.
  return withAttributes(element, {
    color: (strokeColor ?? color)?.toUpperCase(),
    'interior-color': fill?.toUpperCase(),
    opacity: opacity === undefined ? undefined : String(opacity),
    width: strokeWidth === undefined ? undefined : String(strokeWidth),
    style: cloudyBorderIntensity ? 'cloudy' : isDashed ? 'dash' : undefined,
    intensity: cloudyBorderIntensity ? String(cloudyBorderIntensity) : undefined,
    dashes: isDashed ? strokeDashArray?.join(',') : undefined,
    head: lineEndings && LineEnding[lineEndings.start],
    tail: lineEndings && LineEnding[lineEndings.end],
  });
}

/**
 * From the lower case of XFDF to the spelling of the engine. Flags that aren't listed are dropped
 * when the mark is written.
 */
const flagNames: Record<string, PdfAnnotationFlagName> = {
  invisible: 'invisible',
  hidden: 'hidden',
  print: 'print',
  nozoom: 'noZoom',
  norotate: 'noRotate',
  noview: 'noView',
  readonly: 'readOnly',
  locked: 'locked',
  togglenoview: 'toggleNoView',
  lockedcontents: 'lockedContents',
};

/**
 * A missing or unknown name means no line ending.
 */
const endingNamed = (name: string | undefined): LineEnding =>
  LineEnding[(name ?? 'None') as keyof typeof LineEnding] ?? LineEnding.None;

/**
 * The annotation that other programs will see. A mark that they don't know becomes the nearest thing they do, and one
 * that the engine can't write becomes a picture.
 */
export function markForFile(
  element: XfdfElement,
  page: PageFacts,
  pageIndex: number,
  hasPicture = false,
): PdfAnnotationObject {
  const { attributes } = element;
  const modified = readPdfDate(attributes.date);
  // Written from the parsed date instead of copying the attribute, so that the text has the same
  // form as the one that `ownForm` computes when the file is read.
  const date = modified ? writePdfDate(modified) : '';
  const box = boxOf(element);
  // The copy in the custom data does without the image data, which would make it much larger.
  const withoutPicture = withChild(element, 'imagedata', undefined);
  const tavix = { mark: writeMarks('add', [withoutPicture]), box: writeBox(box), date };
  const base = {
    id: attributes.name,
    pageIndex,
    rect: boxToEngine(page, box),
    author: attributes.title,
    subject: attributes.subject,
    contents: textOf(childNamed(element, 'contents')),
    modified,
    created: readPdfDate(attributes.creationdate),
    flags: ['print' as const, ...[...flagsOf(element)].flatMap((flag) => flagNames[flag] ?? [])],
    inReplyToId: attributes.inreplyto,
    custom: { tavix } satisfies OwnData,
  };
  // A picture replaces the shape altogether. The mark itself can still be restored from `tavix`.
  const shape = hasPicture ? { type: Subtype.STAMP } : typeAndShape(element, page);
  return { ...base, ...shape } as PdfAnnotationObject;
}

/**
 * Chooses the annotation type and the fields that only this type has. `markForFile` adds the
 * result to the common fields.
 */
function typeAndShape(element: XfdfElement, page: PageFacts): Record<string, unknown> {
  const { attributes, name } = element;
  const { color, width, opacity } = styleOf(element);
  const move = toEngine(page);
  const isDashed = attributes.style === 'dash';
  // Shared by the types that are drawn with lines. A dashed mark without lengths gets dashes and
  // gaps of 3 points.
  const lines = {
    strokeColor: color,
    color: fillOf(element) ?? 'transparent',
    opacity,
    strokeWidth: width,
    strokeStyle: isDashed ? BorderStyle.DASHED : BorderStyle.SOLID,
    strokeDashArray: isDashed ? readNumbers(attributes.dashes || '3,3') : undefined,
  };
  const endings = { start: endingNamed(attributes.head), end: endingNamed(attributes.tail) };
  // Each line of text becomes the rectangle around its four corners, so this only suits text that
  // runs horizontally.
  const markup = (type: Subtype) => ({
    type,
    strokeColor: color,
    opacity,
    segmentRects: quadsOf(element).map((quad) => boxToEngine(page, boxAround(quad))),
    blendMode: type === Subtype.HIGHLIGHT ? PdfBlendMode.Multiply : undefined,
  });
  // A function, because `shapesOf` must return at least one shape here, and that only matters for
  // marks that are written as ink. `color` is cleared because ink has no fill.
  const strokes = () => ({
    type: Subtype.INK,
    ...lines,
    color: undefined,
    strokeWidth: shapesOf(element)[0].width,
    inkList: straightStrokes(element).map((stroke) => ({ points: stroke.map(move) })),
  });
  // The engine would draw these across lines that don't run to the right.
  if (name !== 'highlight' && quadsOf(element).some(([left, right]) => Math.abs(left.y - right.y) > 0.01)) {
    // Must come before the switch, which would otherwise choose the markup types. Marks without
    // `coords` have no quads and never get here.
    return strokes();
  }
  switch (name) {
    case 'highlight':
      return markup(Subtype.HIGHLIGHT);
    case 'underline':
      return markup(Subtype.UNDERLINE);
    case 'squiggly':
      return markup(Subtype.SQUIGGLY);
    case 'strikeout':
      return markup(Subtype.STRIKEOUT);
    // Other programs get the smoothed points, while the copy in `tavix` keeps the original ones.
    case 'ink':
      return {
        type: Subtype.INK,
        ...lines,
        color: undefined,
        inkList: strokesOf(element).map((stroke) => ({ points: smoothPoints(stroke).map(move) })),
      };
    case 'square':
      return { type: Subtype.SQUARE, ...lines };
    // Both are written as circles. Only the copy in `tavix` tells them apart when the file is read
    // again.
    case 'circle':
    case 'zurava':
      return { type: Subtype.CIRCLE, ...lines };
    case 'line': {
      const [start, end] = endsOf(element).map(move);
      return { type: Subtype.LINE, ...lines, linePoints: { start, end }, lineEndings: endings };
    }
    case 'polyline':
      return { type: Subtype.POLYLINE, ...lines, vertices: verticesOf(element).map(move), lineEndings: endings };
    case 'polygon': {
      // A cloudy border with a missing, unreadable or zero intensity gets 1. Without a cloudy
      // style, the field stays undefined.
      const intensity = attributes.style === 'cloudy' ? Number(attributes.intensity) || 1 : undefined;
      return {
        type: Subtype.POLYGON,
        ...lines,
        vertices: verticesOf(element).map(move),
        cloudyBorderIntensity: intensity,
      };
    }
    case 'tick':
    case 'cross':
      return strokes();
    case 'star':
      // The fill gets the color of the line, which `withColors` doesn't take for a separate fill
      // when it reads the polygon.
      return { type: Subtype.POLYGON, ...lines, color, vertices: straightStrokes(element)[0].map(move) };
    case 'freetext':
      return {
        type: Subtype.FREETEXT,
        fontFamily: PdfStandardFont.Helvetica,
        fontSize: width,
        fontColor: color,
        textAlign: PdfTextAlignment.Left,
        verticalAlign: PdfVerticalAlignment.Top,
        opacity,
        color: 'transparent',
      };
    case 'stamp':
      return { type: Subtype.STAMP };
    // Everything else becomes a note, including elements that have no counterpart in PDF files.
    default: {
      const { state, statemodel: stateModel } = attributes;
      return { type: Subtype.TEXT, strokeColor: color, opacity, state, stateModel, name: PdfAnnotationName.Comment };
    }
  }
}

/** The corners of a shape that consists of straight lines only. */
function straightStrokes(element: XfdfElement): Point[][] {
  // Each "M" starts a stroke, and the empty piece before the first one is dropped. "M0 0L10 0L5
  // 8Z" gives the points 0,0 and 10,0 and 5,8, without repeating the first for "Z". The path must
  // separate x and y by a space, and a curve command would give NaN.
  return shapesOf(element)
    .flatMap(({ path }) => path.split('M').slice(1))
    .map((part) => part.replace('Z', '').split('L'))
    .map((points) => points.map((point) => point.split(' ').map(Number)).map(([x, y]) => ({ x, y })));
}
