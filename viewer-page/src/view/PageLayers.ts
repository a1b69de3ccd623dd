/*
 * Connects mounted page views with their annotation layers. `add` creates the layer, and the
 * view's unmount callback stops it and drops the entry. Other calls find the page by its key and
 * do nothing if it isn't mounted.
 */
import type { AnnotationStore } from '../annotations/AnnotationStore';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import { AnnotationLayer, type StampSource } from './AnnotationLayer';
import type { PageView } from './PageView';

interface Layers {
  view: PageView;
  annotations: AnnotationLayer;
}

/** Manages the annotation layers and overlays of all mounted pages. */
export class PageLayers {
  private readonly mounted = new Map<number, Layers>();
  private readonly overlays: ((view: PageView) => void)[] = [];

  constructor(
    private readonly store: AnnotationStore,
    private readonly stampImages: StampSource,
  ) {}

  /** Registers a callback that adds an overlay to each page when it is mounted. */
  onMount(cover: (view: PageView) => void) {
    // Has no effect on pages whose overlays were already added, so callbacks should be registered
    // before pages are mounted.
    this.overlays.push(cover);
  }

  add(view: PageView) {
    const { page, element } = view;
    const layers = { view, annotations: new AnnotationLayer(element, page, this.store, this.stampImages) };
    this.mounted.set(page.key, layers);
    view.onUnmount(() => {
      layers.annotations.remove();
      // If the page was mounted again in the meantime, the entry belongs to the newer view and
      // must stay.
      if (this.mounted.get(page.key) === layers) this.mounted.delete(page.key);
    });
    // Wait until the viewport has inserted the page's element.
    queueMicrotask(() => {
      // The page may have been unmounted or replaced before this microtask runs.
      if (this.mounted.get(page.key) !== layers) return;
      for (const cover of this.overlays) cover(view);
    });
  }

  viewOf(pageKey: number): PageView | undefined {
    return this.mounted.get(pageKey)?.view;
  }

  views(): PageView[] {
    return [...this.mounted.values()].map(({ view }) => view);
  }

  redraw(pageKey: number) {
    this.mounted.get(pageKey)?.view.redraw();
  }

  redrawAll() {
    for (const view of this.views()) view.redraw();
  }

  preview(page: PageInfo, element: XfdfElement) {
    this.mounted.get(page.key)?.annotations.preview(element);
  }

  hide(page: PageInfo, name: string) {
    this.mounted.get(page.key)?.annotations.hide(name);
  }

  endPreview(page: PageInfo, name: string) {
    // Replaces the previewed or hidden picture with the state in the store, in the next microtask.
    this.mounted.get(page.key)?.annotations.refresh(name);
  }
}
