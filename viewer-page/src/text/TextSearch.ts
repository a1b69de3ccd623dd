import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { PageFacts, SearchHit } from '../engine/protocol';
import { Signal } from '../Signal';
import { turnedSize } from '../view/layout';
import type { PageLayers } from '../view/PageLayers';
import { applyToBox, type Box, seenFromPage } from '../view/pageSpace';
import type { Viewport } from '../view/Viewport';

interface SearchState {
  hits: SearchHit[];
  /** Index of the hit that is shown; -1 before the first. */
  current: number;
  isRunning: boolean;
}

const nothing: SearchState = { hits: [], current: -1, isRunning: false };

/** Finds words through the whole document and shows where they are. */
export class TextSearch {
  readonly state = new Signal<SearchState>(nothing);
  private number = 0;

  constructor(
    private readonly engine: EngineClient,
    private readonly viewport: Viewport,
    private readonly layers: PageLayers,
    private readonly document: OpenDocument,
  ) {
    layers.onMount(({ page }) => this.drawPage(page));
  }

  async find(words: string) {
    const number = ++this.number;
    this.state.value = { ...nothing, isRunning: words.trim() !== '' };
    this.draw();
    if (!words.trim()) return;
    const start = this.viewport.currentPage.value;
    const isCurrent = () => number === this.number;
    await this.engine.search(words, start, (found) => isCurrent() && this.add(found, start)).catch(() => undefined);
    if (isCurrent()) this.state.value = { ...this.state.value, isRunning: false };
  }

  private add(found: SearchHit[], start: number) {
    const { hits, current } = this.state.value;
    const shown = hits[current];
    const next = [...hits, ...found].sort((a, b) => a.pageIndex - b.pageIndex);
    if (shown) this.state.value = { ...this.state.value, hits: next, current: next.indexOf(shown) };
    else {
      this.state.value = { ...this.state.value, hits: next };
      this.show(
        Math.max(
          0,
          next.findIndex(({ pageIndex }) => pageIndex >= start),
        ),
      );
    }
    this.draw();
  }

  step(by: number) {
    const { hits, current } = this.state.value;
    if (hits.length > 0) this.show((current + by + hits.length) % hits.length);
  }

  private show(current: number) {
    this.state.value = { ...this.state.value, current };
    const { pageIndex, boxes } = this.state.value.hits[current];
    const page = this.document.pages.value[pageIndex];
    if (!page) return;
    const size = turnedSize(page);
    const [left, top] = applyToBox(seenFromPage(page), boxes[0] as Box);
    const { clientWidth, clientHeight } = this.viewport.element;
    this.viewport.scrollToPlace(pageIndex, top / size.height, clientHeight / 3);
    this.viewport.scrollSideways(pageIndex, left / size.width, clientWidth / 3);
    this.draw();
  }

  stop() {
    this.number++;
    this.state.value = nothing;
    this.draw();
  }

  private draw() {
    for (const page of this.document.pages.value) this.drawPage(page);
  }

  private drawPage(page: PageFacts) {
    const holder = this.layers.elementOf(page.key);
    if (!holder) return;
    const pageIndex = this.document.indexOfPage(page.key);
    holder.querySelector('.search-hits')?.remove();
    const { hits, current } = this.state.value;
    const { width, height } = turnedSize(page);
    const layer = document.createElement('div');
    layer.className = 'search-hits';
    hits.forEach((hit, index) => {
      if (hit.pageIndex !== pageIndex) return;
      for (const box of hit.boxes) {
        const [left, top, right, bottom] = applyToBox(seenFromPage(page), box as Box);
        const element = document.createElement('div');
        if (index === current) element.className = 'is-current';
        element.style.cssText = `left:${(left / width) * 100}%;top:${(top / height) * 100}%;width:${((right - left) / width) * 100}%;height:${((bottom - top) / height) * 100}%`;
        layer.append(element);
      }
    });
    if (layer.childElementCount > 0) holder.append(layer);
  }
}
