/*
 * Draws the marks of one page as SVG, in two layers that share a page-to-view matrix, with
 * highlights below the rest. `drawMark` turns an element into a group of paths, or into an upright
 * note, text or stamp. `MarkLayer` keeps one picture per name, and changes from the store drop the
 * affected pictures. A single `update` in a microtask then draws those again and restores the
 * store's order. Previews replace a picture immediately and last until the mark is refreshed.
 */
import { boxOf } from '../annotations/geometry';
import { isDrawn, isDrawnByEngine, type MarkStore } from '../annotations/MarkStore';
import { styleOf } from '../annotations/markStyle';
import { type Shape, shapesOf } from '../annotations/shapes';
import { lineOffsets, textFont, wrapText } from '../annotations/textLayout';
import { childNamed, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { PageFacts } from '../engine/protocol';
import { turnedSize } from './layout';
import { seenFromPage } from './pageSpace';

const namespace = 'http://www.w3.org/2000/svg';

export function svg(name: string, attributes: Record<string, string | number | undefined> = {}, ...children: Node[]) {
  const element = document.createElementNS(namespace, name);
  for (const [key, value] of Object.entries(attributes)) {
    // An undefined value means that the attribute is absent, so SVG's default or an inherited
    // value applies.
    if (value !== undefined) element.setAttribute(key, String(value));
  }
  element.append(...children);
  return element;
}

/** Where the pictures of stamps come from, by mark. */
export type StampSource = (mark: XfdfElement) => { address?: string; isLoading: boolean };

const noteSize = 24;
const notePath = 'M5 3h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2h-8l-5 4v-4H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2Z';

function drawShape({ path, stroke, fill, width, dashes }: Shape): SVGElement {
  return svg('path', {
    d: path,
    stroke: stroke ?? 'none',
    fill: fill ?? 'none',
    'stroke-width': width,
    'stroke-dasharray': dashes?.join(' '),
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
  });
}

/** Pictures, notes and texts stand upright to the page's own top, whatever way it is turned. */
function drawUpright(element: XfdfElement, stampSource: StampSource): SVGElement[] {
  const [left, bottom, right, top] = boxOf(element);
  const [width, height] = [right - left, top - bottom];
  // For text, the width in the style serves as the font size.
  const { color, width: fontSize } = styleOf(element);
  if (element.name === 'text') {
    // Notes have a fixed size in page units and ignore the width and height of their box. With a
    // `noteSize` of 24 the scale is 1, and a `noteSize` of 36 would draw them at 1.5. The negative
    // y scale keeps the icon upright, because page coordinates grow upwards.
    const scale = noteSize / 24;
    const icon = svg('path', { d: notePath, fill: color, stroke: 'rgb(16 45 66 / 45%)', 'stroke-width': 0.8 });
    const lines = svg('path', {
      d: 'M7 7.5h10M7 11h7',
      stroke: 'rgb(255 255 255 / 90%)',
      'stroke-width': 1.6,
      'stroke-linecap': 'round',
    });
    return [svg('g', { transform: `translate(${left} ${top}) scale(${scale} ${-scale})` }, icon, lines)];
  }
  if (element.name === 'freetext') {
    const { step, first } = lineOffsets(fontSize);
    const lines = wrapText(textOf(childNamed(element, 'contents')), width, fontSize).map((line, index) => {
      // The first baseline is at `first`, and each further line is one `step` lower, so the third
      // is at `first + 2 * step`.
      const text = svg('text', { x: 0, y: first + index * step, 'xml:space': 'preserve' });
      // As `textContent`, characters like < are shown literally and not parsed as markup.
      text.textContent = line;
      return text;
    });
    const style = { fill: color, 'font-size': fontSize, 'font-family': textFont };
    return [svg('g', { transform: `translate(${left} ${top}) scale(1 -1)`, ...style }, ...lines)];
  }
  const { address, isLoading } = stampSource(element);
  // Moves the origin to the top left corner of the box and lets y grow downwards. With left = 50
  // and top = 700, the local point (0, 10) lands at (50, 690) on the page.
  const transform = `translate(${left} ${top}) scale(1 -1)`;
  // A stamp that is loading gets a gray frame with a spinner. One that has no address and isn't
  // loading gets the frame alone.
  if (isLoading || !address) {
    const frame = svg('rect', { width, height, fill: '#F2F2F7' });
    // A stamp of 120 by 36 gets a radius of 6 and a stroke of 1.5. Its dash of 24 covers most of
    // the circumference of about 38, and the gap of 18 is longer than the rest, so there is one
    // arc.
    const radius = Math.min(width, height, 60) / 6;
    const circle = { cx: width / 2, cy: height / 2, r: radius, fill: 'none', 'stroke-width': radius / 4 };
    const arc = svg('circle', {
      ...circle,
      stroke: '#819db0',
      'stroke-dasharray': `${radius * 4} ${radius * 3}`,
      class: 'mark-spinner',
    });
    return [svg('g', { transform }, frame, ...(isLoading ? [arc] : []))];
  }
  return [svg('g', { transform }, svg('image', { href: address, width, height, preserveAspectRatio: 'none' }))];
}

export function drawMark(element: XfdfElement, stampSource: StampSource): SVGElement {
  // `shapesOf` is called for notes, texts and stamps too, although their shapes aren't used, so it
  // has to accept every element.
  const shapes = shapesOf(element).map(drawShape);
  const parts = ['text', 'freetext', 'stamp'].includes(element.name) ? drawUpright(element, stampSource) : shapes;
  const { opacity } = styleOf(element);
  return svg('g', { opacity: opacity < 1 ? opacity : undefined, 'data-mark': element.attributes.name }, ...parts);
}

/** The marks of one page that the engine doesn't draw. Highlights lie in a layer that lets the letters through. */
export class MarkLayer {
  private readonly highlights: SVGElement;
  private readonly others: SVGElement;
  private readonly drawn = new Map<string, SVGElement>();
  private readonly changed = new Set<string>();
  private readonly stopWatching: () => void;

  constructor(
    container: HTMLElement,
    private readonly page: PageFacts,
    private readonly store: MarkStore,
    private readonly stampSource: StampSource,
  ) {
    // Added first, so highlights are painted below the other marks.
    this.highlights = this.addLayer(container, 'marks marks-see-through');
    this.others = this.addLayer(container, 'marks');
    this.update();
    this.stopWatching = store.watch(({ name, before, after }) => {
      if (before?.pageKey === page.key || after?.pageKey === page.key) this.refresh(name);
    });
  }

  private addLayer(container: HTMLElement, name: string) {
    const { width, height } = turnedSize(this.page);
    const content = svg('g', { transform: `matrix(${seenFromPage(this.page).join(' ')})` });
    container.append(
      svg('svg', { class: name, viewBox: `0 0 ${width} ${height}`, preserveAspectRatio: 'none' }, content),
    );
    return content;
  }

  /** Draws the mark again; thousands that change at once are drawn in one go. */
  refresh(name: string) {
    // The size is checked before the name is added, so a batch queues exactly one update.
    if (this.changed.size === 0) queueMicrotask(() => this.update());
    this.changed.add(name);
  }

  private update() {
    // Removed marks are handled here as well: their picture goes, and the loop over the store
    // doesn't bring it back.
    for (const name of this.changed) {
      this.drawn.get(name)?.remove();
      this.drawn.delete(name);
    }
    this.changed.clear();
    // Walks each layer's nodes along with the store. If the layer holds A, B and the store now
    // says B, A, then B is inserted before A, and A already matches. Pictures in the right place
    // aren't touched.
    const next = { highlights: this.highlights.firstChild, others: this.others.firstChild };
    for (const mark of this.store.onPage(this.page.key)) {
      if (!isDrawn(mark) || isDrawnByEngine(mark)) continue;
      const layer = mark.element.name === 'highlight' ? 'highlights' : 'others';
      const picture = this.drawn.get(mark.name) ?? drawMark(mark.element, this.stampSource);
      this.drawn.set(mark.name, picture);
      if (next[layer] === picture) next[layer] = picture.nextSibling;
      else this[layer].insertBefore(picture, next[layer]);
    }
  }

  /** While fingers hold it, the mark is shown as it would become. */
  preview(element: XfdfElement) {
    const { name } = element.attributes;
    const picture = drawMark(element, this.stampSource);
    const current = this.drawn.get(name);
    // A mark without a picture goes to the top of its layer. The next update moves it to its place
    // if the store has it.
    if (current) current.replaceWith(picture);
    else this[element.name === 'highlight' ? 'highlights' : 'others'].append(picture);
    this.drawn.set(name, picture);
  }

  hide(name: string) {
    // Hiding lasts until `refresh` or `preview` makes a new picture. A name without a picture is
    // ignored.
    this.drawn.get(name)?.setAttribute('display', 'none');
  }

  remove() {
    this.stopWatching();
  }
}
