/*
 * Draws a page's annotations as SVG over the page, in page coordinates that one matrix per layer
 * converts to view coordinates. The store's watcher reports changes by name, `refresh` collects
 * the names, and one `update` in a microtask redraws them and puts the pictures back into the
 * store's order. Each picture comes from a foreign appearance, from the note, text or stamp code,
 * or from the shapes of its kind. A cost budget per page decides whether an annotation gets its
 * full picture or only a frame. `preview` and `hide` change the current picture directly, until a
 * refresh redraws it from the store.
 */
import { type Annotation, type AnnotationStore, isDrawn, isDrawnByEngine } from '../annotations/AnnotationStore';
import { kindOf } from '../annotations/annotationKinds';
import { countDashes } from '../annotations/annotationLimits';
import { styleOf } from '../annotations/annotationStyle';
import { isInFont } from '../annotations/characterWidths';
import { boxOf, readNumbers } from '../annotations/geometry';
import type { Shape } from '../annotations/kinds/AnnotationKind';
import { textBlock } from '../annotations/textBlock';
import { textFont } from '../annotations/textLayout';
import { type Rotation, uprightCorner, uprightMatrix, uprightSize } from '../annotations/upright';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import { ownValue } from '../ownValue';
import { rotatedSize } from './layout';
import { type Box, pageToView } from './pageSpace';

const namespace = 'http://www.w3.org/2000/svg';

/**
 * SVG elements need their namespace, because plain `createElement` would make HTML elements that
 * don't render. Attributes that are undefined are left out, but 0 is written, so callers can pass
 * optional values directly.
 */
export function svg(name: string, attributes: Record<string, string | number | undefined> = {}, ...children: Node[]) {
  const element = document.createElementNS(namespace, name);
  for (const [key, value] of Object.entries(attributes)) {
    if (value !== undefined) element.setAttribute(key, String(value));
  }
  element.append(...children);
  return element;
}

/** Provides the images of stamps. */
export interface StampSource {
  source(element: XfdfElement): { url?: string; isLoading: boolean };
  foreignAppearance(element: XfdfElement): string | undefined;
}

const notePath = 'M5 3h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2h-8l-5 4v-4H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2Z';

function drawShape({ path, stroke, fill, width, dashes }: Shape): SVGElement {
  return svg('path', {
    d: path,
    stroke: stroke ?? 'none',
    fill: fill ?? 'none',
    'stroke-width': width,
    'stroke-dasharray': dashes?.join(' '),
    // Round line caps would fill the gaps between short dashes.
    'stroke-linecap': dashes ? 'butt' : 'round',
    'stroke-linejoin': 'round',
  });
}

function drawNote(box: Box, color: string, turns: Rotation): SVGElement {
  const icon = svg('path', { d: notePath, fill: color, stroke: 'rgb(16 45 66 / 45%)', 'stroke-width': 0.8 });
  const lines = svg('path', {
    d: 'M7 7.5h10M7 11h7',
    stroke: 'rgb(255 255 255 / 90%)',
    'stroke-width': 1.6,
    'stroke-linecap': 'round',
  });
  const corner = uprightCorner(box, turns);
  // Only the first four numbers, which turn and flip the icon, are taken from the matrix. The
  // corner replaces its translation.
  const [a, b, c, d] = uprightMatrix(box, turns);
  // The class is on an inner group, because a CSS transform overrides the `transform` attribute of
  // the same element. Styles can thus scale the note without losing the position set on the outer
  // group.
  const note = svg('g', { class: 'annotation-note' }, icon, lines);
  return svg('g', { transform: `matrix(${a} ${b} ${c} ${d} ${corner.x} ${corner.y})` }, note);
}

let context: CanvasRenderingContext2D | null | undefined;

/** Returns the width of the text in the fonts of this device. */
function measureText(text: string, fontSize: number): number {
  context ??= document.createElement('canvas').getContext('2d');
  // With a width of 0, text counts as narrow enough, so it is drawn without being squeezed.
  if (!context) return 0;
  context.font = `${fontSize}px ${textFont}`;
  return context.measureText(text).width;
}

function drawText(element: XfdfElement): SVGElement {
  const block = textBlock(element);
  const { width, height, border, fill, color, fontSize, isRightToLeft, side, x, maxLineWidth } = block;
  // A stroke is centered on its edge, so the frame is inset by half the border. With a width of
  // 100 and a border of 2, it goes from 1 to 99, and the stroke covers exactly 0 to 100.
  const frame = { x: border / 2, y: border / 2, width: width - border, height: height - border };
  const ground =
    fill || border ? [svg('rect', { ...frame, fill: fill ?? 'none', stroke: color, 'stroke-width': border })] : [];
  // In SVG, `start` and `end` follow the direction of the text. Left-aligned text starts at x if
  // it runs left to right, but ends there if it runs right to left. For the right side it is the
  // reverse.
  const anchor = side === 'center' ? 'middle' : (side === 'right') === isRightToLeft ? 'start' : 'end';
  const start = { x, 'text-anchor': anchor, direction: isRightToLeft ? 'rtl' : undefined };
  const texts = block.lines.map(({ text, y }) => {
    // Only text that `isInFont` rejects is measured on this device. If it is wider than the line
    // allows, `textLength` squeezes it to `maxLineWidth`. Narrower text isn't stretched.
    const isTooWide = !isInFont(text) && measureText(text, fontSize) > maxLineWidth;
    const squeezed = isTooWide ? { textLength: maxLineWidth, lengthAdjust: 'spacingAndGlyphs' } : {};
    const drawn = svg('text', { ...start, ...squeezed, y, 'xml:space': 'preserve' });
    drawn.textContent = text;
    return drawn;
  });
  const transform = `matrix(${uprightMatrix(block.box, block.rotation).join(' ')})`;
  return svg('g', { transform, fill: color, 'font-size': fontSize, 'font-family': textFont }, ...ground, ...texts);
}

function drawImage(box: Box, url: string): SVGElement {
  const picture = svg('image', { href: url, ...uprightSize(box, 0), preserveAspectRatio: 'none' });
  return svg('g', { transform: `matrix(${uprightMatrix(box, 0).join(' ')})` }, picture);
}

function drawStamp(element: XfdfElement, box: Box, stampImages: StampSource): SVGElement {
  const { url, isLoading } = stampImages.source(element);
  if (url && !isLoading) return drawImage(box, url);
  const { width, height } = uprightSize(box, 0);
  const transform = `matrix(${uprightMatrix(box, 0).join(' ')})`;
  const frame = svg('rect', { width, height, fill: '#F2F2F7' });
  // The radius is at most 10, however large the stamp is. The dash pattern of 4r and 3r is longer
  // than the circumference of about 6.3r, so the spinner shows a single arc: with r = 10, a dash
  // of 40 on a circle of 63.
  const r = Math.min(width, height, 60) / 6;
  const arc = svg('circle', {
    cx: width / 2,
    cy: height / 2,
    r,
    fill: 'none',
    stroke: '#819db0',
    'stroke-width': r / 4,
    'stroke-dasharray': `${r * 4} ${r * 3}`,
    class: 'annotation-spinner',
  });
  return svg('g', { transform }, frame, ...(isLoading ? [arc] : []));
}

function drawAnnotation(element: XfdfElement, stampImages: StampSource, turns: Rotation = 0): SVGElement {
  const { opacity, color } = styleOf(element);
  const box = boxOf(element);
  const appearance = stampImages.foreignAppearance(element);
  // A foreign appearance takes precedence over all other ways of drawing, and the opacity from the
  // style isn't applied to it.
  if (appearance) return svg('g', { 'data-annotation': element.attributes.name }, drawImage(box, appearance));
  // These are functions, so that only the one for this element runs.
  const parts: Record<string, () => SVGElement> = {
    text: () => drawNote(box, color, turns),
    freetext: () => (stampImages.source(element).url ? drawStamp(element, box, stampImages) : drawText(element)),
    stamp: () => drawStamp(element, box, stampImages),
  };
  const part = ownValue(parts, element.name);
  // Elements without an entry above are drawn from the shapes of their kind. An unknown kind, or
  // one without shapes, gives an empty group.
  const drawn = part ? [part()] : (kindOf(element)?.shapes?.(element) ?? []).map(drawShape);
  return svg('g', { opacity: opacity < 1 ? opacity : undefined, 'data-annotation': element.attributes.name }, ...drawn);
}

/**
 * Limit for a page, in characters of SVG path data. Browsers render this much in a second or two. A page full of
 * handwriting has a fraction of it.
 */
const maxRenderCost = 4_000_000;

/** Includes the layout of text, a line for each dash, and a fixed cost for each element. */
function renderCostOf(picture: SVGElement) {
  const costOfPath = (path: SVGPathElement) =>
    (path.getAttribute('d')?.length ?? 0) +
    8 * countDashes(path.getTotalLength(), readNumbers(path.getAttribute('stroke-dasharray') ?? ''));
  // Rectangles, circles and images count nothing. A text of 50 characters costs 100 + 4 * 50 =
  // 300. A path of 1,000 characters with 200 dashes costs 100 + 1,000 + 8 * 200 = 2,700.
  return Array.from(picture.querySelectorAll<SVGPathElement | SVGTextElement>('path, text')).reduce(
    (sum, part) => sum + 100 + ('getTotalLength' in part ? costOfPath(part) : 4 * (part.textContent?.length ?? 0)),
    0,
  );
}

/** Draws only the frame of an annotation that is too complex, so that users can find and delete it. */
const drawBoundingBox = (element: XfdfElement) => {
  const [left, bottom, right, top] = boxOf(element);
  const frame = { x: left, y: bottom, width: right - left, height: top - bottom, fill: 'none' };
  return svg(
    'g',
    { 'data-annotation': element.attributes.name },
    svg('rect', { ...frame, stroke: styleOf(element).color }),
  );
};

/** Returns undefined on errors, so that a broken annotation doesn't hide the others. */
function tryToDraw(element: XfdfElement, stampImages: StampSource, turns: Rotation) {
  try {
    return drawAnnotation(element, stampImages, turns);
  } catch {
    return undefined;
  }
}

/** Renders the annotations that PDFium doesn't render. Highlights have a layer that blends with the text below. */
export class AnnotationLayer {
  private readonly highlights: SVGElement;
  private readonly others: SVGElement;
  private readonly drawn = new Map<string, SVGElement>();
  private readonly changed = new Set<string>();
  /** Render cost of each annotation that isn't reduced to its frame. */
  private readonly renderCosts = new Map<string, number>();
  private readonly simplified = new Set<string>();
  private readonly stopWatching: () => void;

  constructor(
    container: HTMLElement,
    private readonly page: PageInfo,
    private readonly store: AnnotationStore,
    private readonly stampImages: StampSource,
  ) {
    this.highlights = this.addLayer(container, 'annotations annotations-see-through');
    this.others = this.addLayer(container, 'annotations');
    this.update();
    // Checks both pages, because an annotation that appears, disappears or moves to another page
    // may have only one of its states here.
    this.stopWatching = store.watch(({ name, before, after }) => {
      if (before?.pageKey === page.key || after?.pageKey === page.key) this.refresh(name);
    });
  }

  private addLayer(container: HTMLElement, name: string) {
    const { width, height } = rotatedSize(this.page);
    const content = svg('g', { transform: `matrix(${pageToView(this.page).join(' ')})` });
    container.append(
      svg('svg', { class: name, viewBox: `0 0 ${width} ${height}`, preserveAspectRatio: 'none' }, content),
    );
    return content;
  }

  /** Redraws the annotation. Changes are batched, because thousands may come at once. */
  refresh(name: string) {
    // Only the first name of a batch queues an update. This relies on `update` emptying the set,
    // otherwise no later change would be drawn.
    if (this.changed.size === 0) queueMicrotask(() => this.update());
    this.changed.add(name);
  }

  private update() {
    // Annotations that were reduced to their frame may fit into the limit now.
    for (const name of new Set([...this.changed, ...this.simplified])) {
      // Without an entry in `drawn`, the loop below draws the annotation again. If the store no
      // longer has it on this page, it is simply gone.
      this.drawn.get(name)?.remove();
      this.drawn.delete(name);
      this.renderCosts.delete(name);
    }
    this.changed.clear();
    this.simplified.clear();
    let renderCost = [...this.renderCosts.values()].reduce((sum, own) => sum + own, 0);
    const draw = ({ name, element }: Annotation) => {
      // The cost is added even if the picture turns out not to fit. With 3,900,000 spent, a
      // picture of 200,000 exceeds the limit and becomes a frame, and so do all that are drawn
      // after it in this update, without being tried. Pictures kept from earlier updates aren't
      // affected. A failed drawing also becomes a frame, at no cost.
      const picture = renderCost > maxRenderCost ? undefined : tryToDraw(element, this.stampImages, this.page.turns);
      const own = picture ? renderCostOf(picture) : 0;
      renderCost += own;
      if (picture && renderCost <= maxRenderCost) {
        this.renderCosts.set(name, own);
        return picture;
      }
      this.simplified.add(name);
      return drawBoundingBox(element);
    };
    // For each layer, this is the node that should come next. A picture already in place only
    // moves the position on, and any other is inserted before it, or at the end if it is null. If
    // B is redrawn between A and C, A matches, B goes before C, and C matches without being moved.
    const next = { highlights: this.highlights.firstChild, others: this.others.firstChild };
    for (const annotation of this.store.onPage(this.page.key)) {
      if (!isDrawn(annotation) || isDrawnByEngine(annotation)) continue;
      const layer = annotation.element.name === 'highlight' ? 'highlights' : 'others';
      const picture = this.drawn.get(annotation.name) ?? draw(annotation);
      this.drawn.set(annotation.name, picture);
      if (next[layer] === picture) next[layer] = picture.nextSibling;
      else this[layer].insertBefore(picture, next[layer]);
    }
  }

  /** Shows the annotation as it would be after the current drag or style change. */
  preview(element: XfdfElement) {
    const { name } = element.attributes;
    // Draws at once, without the cost limit. The picture replaces the one in `drawn`, so that
    // `update` and `hide` work with it.
    const picture = drawAnnotation(element, this.stampImages, this.page.turns);
    const current = this.drawn.get(name);
    if (current) current.replaceWith(picture);
    else this[element.name === 'highlight' ? 'highlights' : 'others'].append(picture);
    this.drawn.set(name, picture);
  }

  hide(name: string) {
    // The picture stays in `drawn`, so an update of other annotations doesn't show it again. A
    // refresh or preview of this one does, with a new picture.
    this.drawn.get(name)?.setAttribute('display', 'none');
  }

  remove() {
    // The SVG elements stay in the container, whose owner has to remove them.
    this.stopWatching();
  }
}
