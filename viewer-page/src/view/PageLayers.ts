import type { MarkStore } from '../annotations/MarkStore';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageFacts } from '../engine/protocol';
import { MarkLayer, type StampSource } from './MarkLayer';
import type { PageView } from './PageView';

interface Layers {
  view: PageView;
  marks: MarkLayer;
}

/** What lies above the pictures of the pages that are mounted now. */
export class PageLayers {
  private readonly mounted = new Map<number, Layers>();

  constructor(
    private readonly store: MarkStore,
    private readonly stampSource: StampSource,
  ) {}

  add(view: PageView) {
    const { page, element } = view;
    this.mounted.set(page.key, { view, marks: new MarkLayer(element, page, this.store, this.stampSource) });
    view.onUnmount(() => {
      const layers = this.mounted.get(page.key);
      if (layers?.view !== view) return;
      layers.marks.remove();
      this.mounted.delete(page.key);
    });
  }

  elementOf(pageKey: number): HTMLElement | undefined {
    return this.mounted.get(pageKey)?.view.element;
  }

  redraw(pageKey: number) {
    this.mounted.get(pageKey)?.view.redraw();
  }

  redrawAll() {
    for (const { view } of this.mounted.values()) view.redraw();
  }

  preview(page: PageFacts, element: XfdfElement) {
    this.mounted.get(page.key)?.marks.preview(element);
  }

  hide(page: PageFacts, name: string) {
    this.mounted.get(page.key)?.marks.hide(name);
  }

  endPreview(page: PageFacts, name: string) {
    this.mounted.get(page.key)?.marks.refresh(name);
  }

  refresh(name: string) {
    const pageKey = this.store.get(name)?.pageKey;
    if (pageKey !== undefined) this.mounted.get(pageKey)?.marks.refresh(name);
  }
}
