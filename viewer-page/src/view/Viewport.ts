import type { Destination, PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { layOutPages, type PagePosition, pagesBetween, rotatedSize, type Sheet } from './layout';
import { apply, applyToBox, type Box, inverse, type Point, pageToView } from './pageSpace';

export interface ScreenPoint {
  x: number;
  y: number;
}

/** Implemented by `PageView`. */
export interface MountedPage {
  readonly element: HTMLElement;
  /** `seen` is the visible part, in fractions of the page. It is undefined if the page is only near the viewport. */
  show(position: PagePosition, zoom: number, seen: DOMRect | undefined): void;
  unmount(): void;
}

type MountPage = (page: PageInfo) => MountedPage;

const minZoom = 0.5;
const maxZoom = 10;
/** Browsers can't lay out elements that are much higher. */
const maxSheetHeight = 15_000_000;

interface Mounted {
  view: MountedPage;
  turns: number;
}

/**
 * Scrolls and zooms the pages. Scrolling is native. During a pinch, a CSS transform scales the pages, which is fast;
 * they are laid out and rendered at the new zoom when the gesture ends.
 */
export class Viewport {
  readonly element = document.createElement('div');
  readonly zoom = new Signal(1);
  /** 0-based index of the page in the middle of the viewport. */
  readonly currentPage = new Signal(0);
  /** Incremented by every scroll or zoom, so that floating menus can follow. */
  readonly moves = new Signal(0);
  private readonly sheetElement = document.createElement('div');
  private readonly mounted = new Map<number, Mounted>();
  pages: readonly PageInfo[] = [];
  private sheet: Sheet = { width: 0, height: 0, positions: [] };
  private room = { width: 0, height: 0 };
  private stretched?: { zoom: number; x: number; y: number };
  private frame = 0;
  /** From before a change of size, after which the browser may scroll back until the old layout fills the viewport. */
  private lastViewState?: Viewport['viewState'];

  constructor(private readonly mountPage: MountPage) {
    this.element.className = 'viewport';
    this.element.tabIndex = 0;
    this.element.setAttribute('role', 'region');
    this.element.setAttribute('aria-label', 'Pages');
    this.sheetElement.className = 'sheet';
    this.element.append(this.sheetElement);
    this.element.addEventListener('scroll', () => this.refreshSoon(), { passive: true });
    new ResizeObserver(() => this.resize()).observe(this.element);
  }

  /** Keeps the scroll position on the page that the user is reading, even if pages above it change. */
  setPages(pages: PageInfo[]) {
    const keys = new Set(pages.map(({ key }) => key));
    const reading = this.readingPosition((page) => keys.has(page.key));
    this.pages = pages;
    for (const [key, { view }] of this.mounted) {
      if (keys.has(key)) continue;
      view.unmount();
      this.mounted.delete(key);
    }
    this.layOut(reading);
  }

  /**
   * Returns the current page and how far it is scrolled. If the page was deleted, returns the nearest one that remains.
   */
  private readingPosition(remains: (page: PageInfo) => boolean) {
    const current = this.currentPage.value;
    const position = this.sheet.positions[current];
    const page = this.pages.slice(current).find(remains) ?? this.pages.slice(0, current).findLast(remains);
    if (!position || !page) return undefined;
    const isWhole = page === this.pages[current];
    return { key: page.key, y: isWhole ? (this.toSheet({ x: 0, y: 0 }).y - position.top) / position.height : 0 };
  }

  /** Unmounts all pages, for example because another file was opened. */
  clear() {
    for (const { view } of this.mounted.values()) view.unmount();
    this.mounted.clear();
  }

  private measure() {
    return { width: this.element.clientWidth, height: this.element.clientHeight };
  }

  private get isResized() {
    const { width, height } = this.measure();
    return width !== this.room.width || height !== this.room.height;
  }

  private resize() {
    if (!this.isResized) return;
    const before = this.lastViewState;
    this.room = this.measure();
    this.layOut();
    if (before) this.showViewState(before);
    // The on-screen keyboard may cover the focused field.
    const { activeElement } = document;
    if (this.sheetElement.contains(activeElement)) activeElement?.scrollIntoView({ block: 'nearest' });
  }

  private positionAt(point: ScreenPoint) {
    if (this.sheet.positions.length === 0 || this.room.width === 0) return undefined;
    const { y } = this.toSheet(point);
    const [first] = pagesBetween(this.sheet.positions, y, Infinity);
    const index = Math.min(first, this.sheet.positions.length - 1);
    const position = this.sheet.positions[index];
    return { index, y: (y - position.top) / position.height };
  }

  /** Scroll position in fractions of the page, so that it can be restored in a viewport of another size. */
  get viewState() {
    const { index = 0, y = 0 } = this.positionAt({ x: 0, y: 0 }) ?? {};
    return {
      pageNumber: index + 1,
      top: y,
      left: this.toSheet({ x: 0, y: 0 }).x / this.sheet.width,
      zoom: this.zoom.value,
    };
  }

  showViewState({ pageNumber, top, left, zoom }: Viewport['viewState']) {
    const page = this.sheet.positions[pageNumber - 1];
    if (!page) return;
    const next = this.clampZoom(zoom);
    this.settleZoom(next, { x: left * this.sheet.width * next, y: (page.top + page.height * top) * next });
  }

  private layOut(reading?: { key: number; y: number }) {
    // The file may open before the `ResizeObserver` reports the first size.
    if (this.room.width === 0) this.room = this.measure();
    if (this.room.width === 0) return;
    this.sheet = layOutPages(this.pages, this.room);
    const zoom = this.zoom.value;
    const position = reading && this.sheet.positions[this.pages.findIndex(({ key }) => key === reading.key)];
    const top = position && (position.top + position.height * reading.y) * zoom;
    this.settleZoom(zoom, top === undefined ? undefined : { x: this.element.scrollLeft, y: top });
  }

  private get zoomLimit() {
    return Math.max(1, Math.min(maxZoom, maxSheetHeight / Math.max(1, this.sheet.height)));
  }

  private clampZoom(zoom: number) {
    return Math.min(this.zoomLimit, Math.max(minZoom, zoom));
  }

  /** Returns the margins that centre the sheet if it is smaller than the viewport. */
  private offset(zoom: number) {
    return {
      x: Math.max(0, (this.room.width - this.sheet.width * zoom) / 2),
      y: Math.max(0, (this.room.height - this.sheet.height * zoom) / 2),
    };
  }

  private settleZoom(zoom: number, scroll?: ScreenPoint) {
    const { style } = this.sheetElement;
    const offset = this.offset(zoom);
    style.width = `${this.sheet.width * zoom}px`;
    style.height = `${this.sheet.height * zoom}px`;
    style.transform = '';
    style.left = `${offset.x}px`;
    style.top = `${offset.y}px`;
    // Scroll instantly, in the same frame. Otherwise the old scroll position would flash up.
    if (scroll) this.element.scrollTo({ left: scroll.x, top: scroll.y, behavior: 'instant' });
    this.zoom.value = zoom;
    this.refresh();
  }

  /** Converts a pointer position to viewport coordinates. */
  pointOf({ clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): ScreenPoint {
    const frame = this.element.getBoundingClientRect();
    return { x: clientX - frame.left, y: clientY - frame.top };
  }

  /** Converts viewport coordinates to sheet coordinates at zoom 1. */
  toSheet({ x, y }: ScreenPoint): ScreenPoint {
    const { zoom, x: left, y: top } = this.position();
    return { x: (x - left) / zoom, y: (y - top) / zoom };
  }

  /** Returns the position of the sheet in the viewport, including a pinch in progress. */
  private position() {
    if (this.stretched) return this.stretched;
    const zoom = this.zoom.value;
    const offset = this.offset(zoom);
    return { zoom, x: offset.x - this.element.scrollLeft, y: offset.y - this.element.scrollTop };
  }

  /** Returns the page at the height of the point. The point may be beside the page. */
  pageIndexAt(point: ScreenPoint): number | undefined {
    const { y } = this.toSheet(point);
    const [first, last] = pagesBetween(this.sheet.positions, y, y + 0.01);
    return last < first ? undefined : first;
  }

  /** Converts viewport coordinates to page coordinates. Points outside the page are moved to its edge. */
  pointOnPage(index: number, point: ScreenPoint): Point {
    const page = this.pages[index];
    const position = this.sheet.positions[index];
    const { x, y } = this.toSheet(point);
    const size = rotatedSize(page);
    const share = (distance: number, length: number) => Math.min(1, Math.max(0, distance / length));
    const seen = {
      x: share(x - position.left, position.width) * size.width,
      y: share(y - position.top, position.height) * size.height,
    };
    return apply(inverse(pageToView(page)), seen);
  }

  /** Returns the page's rectangle in viewport coordinates. */
  frameOf(index: number) {
    const { zoom, x, y } = this.position();
    const position = this.sheet.positions[index];
    return new DOMRect(
      x + position.left * zoom,
      y + position.top * zoom,
      position.width * zoom,
      position.height * zoom,
    );
  }

  /** The zoom, including a pinch in progress. */
  get liveZoom() {
    return this.position().zoom;
  }

  /**
   * Scales the sheet with a CSS transform, so that `anchor`, a point of the sheet, appears at `to` in the viewport.
   * Call `endStretch` to lay out and render the pages at the new zoom.
   */
  stretch(zoom: number, anchor: ScreenPoint, to: ScreenPoint) {
    const next = this.clampZoom(zoom);
    const align = (anchored: number, target: number, length: number, room: number) => {
      const size = length * next;
      return size <= room ? (room - size) / 2 : Math.min(0, Math.max(room - size, target - anchored * next));
    };
    this.stretched = {
      zoom: next,
      x: align(anchor.x, to.x, this.sheet.width, this.room.width),
      y: align(anchor.y, to.y, this.sheet.height, this.room.height),
    };
    const settled = this.zoom.value;
    const offset = this.offset(settled);
    const x = this.stretched.x - offset.x + this.element.scrollLeft;
    const y = this.stretched.y - offset.y + this.element.scrollTop;
    this.sheetElement.style.transform = `translate(${x}px, ${y}px) scale(${next / settled})`;
    this.refreshSoon();
  }

  /** Lays out the pages at the zoom and position that the gesture reached. */
  endStretch() {
    if (!this.stretched) return;
    const { zoom, x, y } = this.stretched;
    this.stretched = undefined;
    this.settleZoom(zoom, { x: -x, y: -y });
  }

  zoomTo(zoom: number, around: ScreenPoint = { x: this.room.width / 2, y: this.room.height / 2 }, isAnimated = true) {
    const anchor = this.toSheet(around);
    const from = this.position().zoom;
    const goal = this.clampZoom(zoom);
    if (!isAnimated) {
      this.stretch(goal, anchor, around);
      this.endStretch();
      return;
    }
    const started = performance.now();
    const step = (now: number) => {
      const share = Math.min(1, (now - started) / 220);
      const eased = 1 - (1 - share) ** 3;
      this.stretch(from * (goal / from) ** eased, anchor, around);
      if (share < 1) requestAnimationFrame(step);
      else this.endStretch();
    };
    requestAnimationFrame(step);
  }

  /** `y` is a fraction of the page height. */
  scrollToPage(index: number, y = 0) {
    const position = this.sheet.positions[index];
    if (!position) return;
    const gap = y === 0 ? 6 : 0;
    this.element.scrollTop = (position.top + position.height * y) * this.zoom.value - gap;
    this.refresh();
  }

  /** Keeps a bit of what is above the point in sight, because some programs aim at the baseline of a heading. */
  showDestination({ pageIndex, point }: Destination) {
    if (point) this.reveal(pageIndex, [point.x, point.y, point.x, point.y], 1 / 8);
    else this.scrollToPage(pageIndex);
  }

  /** Scrolls until the upper left corner of the box is at the given fraction of the viewport. */
  reveal(index: number, box: Box, share: number) {
    const page = this.pages[index];
    const position = this.sheet.positions[index];
    if (!page || !position) return;
    const [left, top] = applyToBox(pageToView(page), box);
    const scale = position.width / rotatedSize(page).width;
    const { x, y } = this.offset(this.zoom.value);
    this.element.scrollLeft = x + (position.left + left * scale) * this.zoom.value - this.room.width * share;
    this.element.scrollTop = y + (position.top + top * scale) * this.zoom.value - this.room.height * share;
    this.refresh();
  }

  private refreshSoon() {
    if (this.frame) return;
    this.frame = requestAnimationFrame(() => {
      this.frame = 0;
      this.refresh();
    });
  }

  /** Mounts and renders the pages in and near the viewport, and unmounts the others. */
  private refresh() {
    if (!this.isResized) this.lastViewState = this.viewState;
    const { zoom, x, y } = this.position();
    const top = -y / zoom;
    const height = this.room.height / zoom;
    const [firstSeen, lastSeen] = pagesBetween(this.sheet.positions, top, top + height);
    const [first, last] = pagesBetween(this.sheet.positions, top - height, top + height * 2);
    const near = new Set<number>();
    const layoutZoom = this.zoom.value;
    let before: Element | undefined;
    for (let index = first; index <= last; index++) {
      const page = this.pages[index];
      near.add(page.key);
      const mounted = this.mount(page, before);
      before = mounted.view.element;
      const seen = index >= firstSeen && index <= lastSeen ? this.seenPart(index, zoom, x, y) : undefined;
      mounted.view.show(this.sheet.positions[index], layoutZoom, seen);
    }
    for (const [key, { view }] of this.mounted) {
      if (near.has(key)) continue;
      view.unmount();
      this.mounted.delete(key);
    }
    this.sortElements(this.pages.slice(first, last + 1));
    this.currentPage.value = this.mostVisible(firstSeen, lastSeen, top + height / 2);
    this.moves.value++;
  }

  /** Screen readers and the Tab key follow the order in the DOM, which is outdated when pages have been moved. */
  private sortElements(pages: readonly PageInfo[]) {
    const { children } = this.sheetElement;
    const elements = pages.flatMap(({ key }) => this.mounted.get(key)?.view.element ?? []);
    if (elements.every((element, index) => element === children[index])) return;
    // The page with the focus would lose it if it was moved, so the others are moved around it.
    const fixed = Math.max(
      0,
      elements.findIndex((element) => element.contains(document.activeElement)),
    );
    this.sheetElement.prepend(...elements.slice(0, fixed));
    this.sheetElement.append(...elements.slice(fixed + 1));
  }

  /** Inserts the page after the previous one, so that scrolling moves no other element. */
  private mount(page: PageInfo, before?: Element): Mounted {
    const known = this.mounted.get(page.key);
    if (known && known.turns === page.turns) return known;
    known?.view.unmount();
    const view = this.mountPage(page);
    const mounted = { view, turns: page.turns };
    if (before) before.after(view.element);
    else this.sheetElement.prepend(view.element);
    this.mounted.set(page.key, mounted);
    return mounted;
  }

  private seenPart(index: number, zoom: number, x: number, y: number) {
    const position = this.sheet.positions[index];
    const share = (position: number, start: number, length: number) =>
      Math.min(1, Math.max(0, (position / zoom - start) / length));
    const left = share(-x, position.left, position.width);
    const top = share(-y, position.top, position.height);
    const right = share(this.room.width - x, position.left, position.width);
    const bottom = share(this.room.height - y, position.top, position.height);
    return new DOMRect(left, top, right - left, bottom - top);
  }

  private mostVisible(first: number, last: number, middle: number) {
    const { positions } = this.sheet;
    for (let index = first; index <= last; index++) {
      if (positions[index].top + positions[index].height >= middle) return index;
    }
    return Math.max(0, Math.min(positions.length - 1, last));
  }
}
