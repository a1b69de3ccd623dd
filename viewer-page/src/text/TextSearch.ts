/*
 * Runs one search at a time and keeps its hits, sorted by page, in a signal. The engine reports
 * hits in batches; the first batch with a usable hit also picks the one to reveal, preferably from
 * the current page onwards. Hits refer to pages by key rather than index, so they can be sorted
 * again when pages move. Drawing reads the signal's value, so the state is set before each redraw.
 */
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { PageInfo, SearchHit } from '../engine/protocol';
import { Signal } from '../Signal';
import type { PageLayers } from '../view/PageLayers';
import type { PageView } from '../view/PageView';
import { overlayBoxes } from '../view/pageOverlay';
import type { Viewport } from '../view/Viewport';

interface Hit extends Pick<SearchHit, 'boxes'> {
  pageKey: number;
}

interface SearchState {
  hits: Hit[];
  /** Index of the hit that is shown; -1 if there is none yet. */
  current: number;
  isRunning: boolean;
  hasFailed: boolean;
}

const nothing: SearchState = { hits: [], current: -1, isRunning: false, hasFailed: false };

/** Searches the whole document and highlights the hits. */
export class TextSearch {
  readonly state = new Signal<SearchState>(nothing);
  /**
   * Raised by each search and by stop, so that late results of an earlier run no longer match and
   * are ignored.
   */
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
    // Blank words end here with an empty state, which also clears the highlights of the previous
    // search.
    this.state.value = { ...nothing, isRunning: words.trim() !== '' };
    this.draw();
    if (!words.trim()) return;
    const start = this.viewport.currentPage.value;
    const isCurrent = () => number === this.number;
    const end = (hasFailed: boolean) => {
      if (isCurrent()) this.state.value = { ...this.state.value, isRunning: false, hasFailed };
    };
    await this.engine
      .search(words, start, (found) => isCurrent() && this.add(found, start))
      .then(
        () => end(false),
        () => end(true),
      );
  }

  private add(found: SearchHit[], start: number) {
    const { hits, current } = this.state.value;
    const shown = hits[current];
    const pages = this.document.pages.value;
    const next = this.inOrder([
      ...hits,
      ...found.flatMap(({ pageIndex, boxes }) => (pages[pageIndex] ? { pageKey: pages[pageIndex].key, boxes } : [])),
    ]);
    // The same objects are kept while sorting, so the shown hit can be found again by identity. If
    // it was at 0 and two hits on earlier pages arrive, it is now at 2.
    if (shown) this.state.value = { ...this.state.value, hits: next, current: next.indexOf(shown) };
    else if (next.length > 0) {
      this.state.value = { ...this.state.value, hits: next };
      // If no hit lies on the start page or after it, findIndex returns -1 and the first hit is
      // shown instead.
      this.show(
        Math.max(
          0,
          next.findIndex(({ pageKey }) => this.document.indexOfPage(pageKey) >= start),
        ),
      );
    }
    this.draw();
  }

  private inOrder(hits: Hit[]): Hit[] {
    const pageIndexes = new Map(this.document.pages.value.map(({ key }, index) => [key, index]));
    const pageIndexOf = ({ pageKey }: Hit) => pageIndexes.get(pageKey) ?? -1;
    // Drops hits on deleted pages. The sort is stable, so hits on the same page keep the order in
    // which they arrived.
    return hits.filter((hit) => pageIndexOf(hit) >= 0).sort((a, b) => pageIndexOf(a) - pageIndexOf(b));
  }

  /**
   * Hits stay on their pages when these move. `pageNow` returns the current state of a page, or undefined if it was
   * deleted.
   */
  updatePages(pageNow: (key: number) => PageInfo | undefined) {
    const { hits, current } = this.state.value;
    const moved = hits.map((hit) => ({ ...hit, pageKey: pageNow(hit.pageKey)?.key ?? -1 }));
    const next = this.inOrder(moved);
    const index = next.indexOf(moved[current]);
    // If the shown hit was deleted, the one now at its place is taken, or the last one: with 3 as
    // the current index and three hits left, 2. Without any hits it becomes -1.
    const shown = index < 0 ? Math.min(current, next.length - 1) : index;
    this.state.value = { ...this.state.value, hits: next, current: shown };
    this.draw();
  }

  step(by: number) {
    const { hits, current } = this.state.value;
    // Adding the length keeps the remainder from being negative: from 0, a step of -1 among five
    // hits leads to 4.
    if (hits.length > 0) this.show((current + by + hits.length) % hits.length);
  }

  private show(current: number) {
    this.state.value = { ...this.state.value, current };
    const { pageKey, boxes } = this.state.value.hits[current];
    this.viewport.reveal(this.document.indexOfPage(pageKey), boxes[0], 1 / 3);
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
    const { hits, current } = this.state.value;
    const boxes = hits
      .filter(({ pageKey }) => pageKey === view.page.key)
      .flatMap((hit) => hit.boxes.map((box) => ({ box, className: hit === hits[current] ? 'is-current' : '' })));
    overlayBoxes(view, 'search-hits', boxes);
  }
}
