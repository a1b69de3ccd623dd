import type { EngineClient } from '../engine/EngineClient';
import type { PageInfo, RenderedBitmap } from '../engine/protocol';
import { EngineError } from '../engine/protocol';
import { canvasOf } from '../images';
import { type PagePosition, rotatedSize } from './layout';
import { planTiles, type TileRect } from './tiles';
import type { MountedPage } from './Viewport';

/**
 * Maximum pixels of a canvas: enough for a whole page on a phone at full resolution, and within the memory of phones.
 */
let maxCanvasPixels = 4_200_000;
/** Lowers the resolution after PDFium has crashed, because it may have run out of memory. */
export function drawWithLessMemory() {
  maxCanvasPixels = Math.max(600_000, maxCanvasPixels / 2);
}

interface Tile {
  rect: TileRect;
  canvas: HTMLCanvasElement;
  scale: number;
  isDrawn: boolean;
  cancel(): void;
}

/** Tiles outside the viewport are kept for scrolling back, up to this many times `maxCanvasPixels`. */
const maxKeptCanvases = 3;

/** Stop rendering a page after it has crashed PDFium this often. Each attempt uses a lower resolution. */
const maxCrashes = 3;

/** Emulated devices report a lower pixel density inside iframes, so the app passes the real one in the URL's hash. */
export const screenDensity = () => Math.min(3, Math.max(window.devicePixelRatio, Number(location.hash.slice(1)) || 1));

/** Renders a page: an image of the whole page, and sharper tiles of the visible part when the user zooms in. */
export class PageView implements MountedPage {
  readonly element = document.createElement('div');
  private readonly picture = document.createElement('div');
  private tiles = new Map<string, Tile>();
  private wanted = new Set<string>();
  private readonly unmountCallbacks: (() => void)[] = [];
  private version = 0;
  private sharpest = 0;
  private crashes = 0;
  private maxTileSize = { width: Infinity, height: Infinity };
  private lastShown?: { zoom: number; seen?: DOMRect; position: PagePosition };

  constructor(
    private readonly engine: EngineClient,
    readonly page: PageInfo,
    private readonly onDrawn: (isFinished: boolean) => void,
  ) {
    this.element.className = 'page';
    this.picture.className = 'page-picture';
    this.element.append(this.picture);
  }

  show(position: PagePosition, zoom: number, seen: DOMRect | undefined) {
    const { style } = this.element;
    style.left = `${position.left * zoom}px`;
    style.top = `${position.top * zoom}px`;
    style.width = `${position.width * zoom}px`;
    style.height = `${position.height * zoom}px`;
    // Keep note icons large enough to tap.
    const pixelsPerPoint = (position.width * zoom) / rotatedSize(this.page).width;
    style.setProperty('--note-scale', String(Math.min(2, Math.max(1, 1 / pixelsPerPoint))));
    this.lastShown = { position, zoom, seen };
    this.draw();
  }

  /** Renders the page again after a change in the file. The old image stays until then. */
  redraw() {
    this.version++;
    this.draw();
  }

  private draw() {
    if (!this.lastShown) return;
    const { position, zoom, seen } = this.lastShown;
    const size = rotatedSize(this.page);
    const density = screenDensity();
    const full = ((position.width * zoom) / size.width) * density;
    this.sharpest = full;
    // Zooming in doesn't sharpen the image of the whole page. Only the visible part gets sharper tiles.
    const unzoomed = (position.width / size.width) * density;
    const whole = Math.min(full, unzoomed, Math.sqrt(maxCanvasPixels / (size.width * size.height)));
    const wantedTiles = new Map<string, { rect: TileRect; scale: number; priority: number }>();
    const background = this.wholePage(whole, size);
    wantedTiles.set(background.key, { rect: background, scale: whole, priority: seen ? (this.isBlank ? 1 : 3) : 10 });
    if (whole < full * 0.98 && seen) {
      for (const rect of this.planSharpTiles(seen, full, size)) {
        wantedTiles.set(rect.key, { rect, scale: full, priority: 2 });
      }
    }
    this.wanted = new Set(wantedTiles.keys());
    for (const [key, tile] of this.tiles) {
      if (this.wanted.has(key) || tile.isDrawn) continue;
      tile.cancel();
      this.remove(key);
    }
    for (const { rect, scale, priority } of wantedTiles.values()) this.request(rect, scale, priority);
    this.removeCoveredTiles();
  }

  private get isBlank() {
    return ![...this.tiles.values()].some(({ isDrawn }) => isDrawn);
  }

  private wholePage(scale: number, size: { width: number; height: number }): TileRect {
    const width = Math.max(1, Math.round(size.width * scale));
    const height = Math.max(1, Math.round(size.height * scale));
    return { key: `${this.version}:${width}`, x: 0, y: 0, width, height, total: { width, height } };
  }

  private planSharpTiles(seen: DOMRect, scale: number, size: { width: number; height: number }): TileRect[] {
    const total = { width: Math.round(size.width * scale), height: Math.round(size.height * scale) };
    const present = [...this.tiles.values()]
      .map(({ rect }) => rect)
      .filter(({ key }) => key.startsWith(`${this.version}:${total.width}:`));
    const limits = { largest: this.maxTileSize, maxPixels: maxCanvasPixels, version: this.version };
    return planTiles(seen, total, present, limits);
  }

  private request(rect: TileRect, scale: number, priority: number) {
    if (this.tiles.has(rect.key) || this.crashes === maxCrashes) return;
    const { x, y, width, height } = rect;
    const canvas = document.createElement('canvas');
    const tile: Tile = { rect, canvas, scale, isDrawn: false, cancel: () => undefined };
    this.tiles.set(rect.key, tile);
    const request = { pageKey: this.page.key, scale, x, y, width, height };
    const showUnfinished = (unfinished: RenderedBitmap) => {
      if (this.tiles.get(rect.key) !== tile || !this.isBlank) return;
      this.paint(tile, unfinished);
      canvas.dataset.unfinished = '';
      this.onDrawn(false);
    };
    // Show unfinished renderings only on a blank page, not over an older image.
    const { drawing, cancel } = this.engine.render(request, priority, this.isBlank ? showUnfinished : undefined);
    tile.cancel = cancel;
    drawing.then(
      (result) => this.insert(tile, result),
      (error) => this.fail(tile, error),
    );
  }

  private insert(tile: Tile, drawing: RenderedBitmap) {
    if (this.tiles.get(tile.rect.key) !== tile) {
      drawing.bitmap.close();
      return;
    }
    this.paint(tile, drawing);
    delete tile.canvas.dataset.unfinished;
    tile.isDrawn = true;
    this.element.classList.remove('is-unreadable');
    if (drawing.maxTileSize) this.maxTileSize = drawing.maxTileSize;
    this.removeCoveredTiles();
    this.onDrawn(true);
  }

  private paint({ rect: { x, y, total }, canvas }: Tile, { bitmap, width, height }: RenderedBitmap) {
    canvasOf(bitmap, canvas);
    canvas.style.left = `${(x / total.width) * 100}%`;
    canvas.style.top = `${(y / total.height) * 100}%`;
    canvas.style.width = `${(width / total.width) * 100}%`;
    canvas.style.height = `${(height / total.height) * 100}%`;
    canvas.style.zIndex = width === total.width && height === total.height ? '0' : '1';
    this.picture.append(canvas);
  }

  private fail(tile: Tile, error: unknown) {
    const { key } = tile.rect;
    if (this.tiles.get(key) === tile) this.remove(key);
    if (!(error instanceof EngineError) || error.kind === 'cancelled') return;
    if (error.kind === 'stopped' && ++this.crashes < maxCrashes) return;
    this.element.classList.toggle('is-unreadable', this.isBlank);
    // The page can't be rendered. Report it as finished, because other work waits for the first page.
    this.onDrawn(true);
  }

  /** Removes old tiles only when all new ones are rendered, to avoid white flashes. */
  private removeCoveredTiles() {
    const isComplete = [...this.wanted].every((key) => this.tiles.get(key)?.isDrawn);
    if (!isComplete) return;
    const pixelsOf = ({ rect }: Tile) => rect.width * rect.height;
    let kept = [...this.tiles.values()].reduce((sum, tile) => sum + pixelsOf(tile), 0);
    for (const [key, tile] of this.tiles) {
      if (this.wanted.has(key)) continue;
      const isReusable = tile.scale === this.sharpest && key.startsWith(`${this.version}:`);
      if (isReusable && kept <= maxKeptCanvases * maxCanvasPixels) continue;
      kept -= pixelsOf(tile);
      this.remove(key);
    }
  }

  private remove(key: string) {
    const tile = this.tiles.get(key);
    if (!tile) return;
    this.tiles.delete(key);
    tile.canvas.remove();
    // Frees the memory at once. Phones would free it late.
    tile.canvas.width = 0;
  }

  unmount() {
    for (const [key, tile] of this.tiles) {
      if (!tile.isDrawn) tile.cancel();
      this.remove(key);
    }
    this.element.remove();
    for (const act of this.unmountCallbacks) act();
  }

  onUnmount(act: () => void) {
    this.unmountCallbacks.push(act);
  }
}
