import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { SearchHit } from '../engine/protocol';
import { Signal } from '../Signal';
import type { PageLayers } from '../view/PageLayers';
import type { PageView } from '../view/PageView';
import { coverPage } from '../view/pageCover';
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
    layers.onMount((view) => this.drawPage(view));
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
    this.viewport.reveal(pageIndex, boxes[0], 1 / 3);
    this.draw();
  }

  stop() {
    this.number++;
    this.state.value = nothing;
    this.draw();
  }

  private draw() {
    for (const view of this.layers.views()) this.drawPage(view);
  }

  private drawPage(view: PageView) {
    const pageIndex = this.document.indexOfPage(view.page.key);
    const { hits, current } = this.state.value;
    const boxes = hits
      .filter((hit) => hit.pageIndex === pageIndex)
      .flatMap((hit) => hit.boxes.map((box) => ({ box, className: hit === hits[current] ? 'is-current' : '' })));
    coverPage(view, 'search-hits', boxes);
  }
}
