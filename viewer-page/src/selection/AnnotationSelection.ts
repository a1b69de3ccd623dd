/*
 * Keeps one annotation selected by name and draws a frame with grips on its page. The annotation
 * is read from the store by that name each time, so a change from elsewhere redraws the frame or
 * ends the selection. A grip turns pointer positions into a reshaped element, which is only
 * previewed while the pointer moves. The editor receives the change once, when the pointer is
 * released. The field `drag` connects these steps: while it is set, the frame isn't rebuilt.
 */
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { Annotation, AnnotationStore } from '../annotations/AnnotationStore';
import { isDrawn } from '../annotations/AnnotationStore';
import { boxOf, endsOf } from '../annotations/geometry';
import { withDifference } from '../annotations/History';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import type { PageLayers } from '../view/PageLayers';
import { positionOnPage } from '../view/pageOverlay';
import { apply, applyToBox, type Box, type Point, pageToView } from '../view/pageSpace';
import type { Viewport } from '../view/Viewport';
import { canMove, dragFrame, type Handle, handlesOf, moveAnnotation, moveLineEnd, resizeAnnotation } from './resizing';

interface Drag {
  /** Returns the annotation as it would be with the pointer at `point`. */
  reshape(point: Point): XfdfElement;
  /** The annotation when the drag began. */
  before?: XfdfElement;
  /**
   * The latest reshaped element. It stays undefined until the first preview, and then nothing is
   * saved.
   */
  changed?: XfdfElement;
}

/** The selected annotation, with a frame to move it and handles to resize it. */
export class AnnotationSelection {
  readonly name = new Signal<string | undefined>(undefined);
  readonly isDragging = new Signal(false);
  onSecondTap?: () => void;
  private frame?: HTMLElement;
  /**
   * Set only once the pointer has moved far enough. Handlers compare it by identity with the drag
   * of their own grip.
   */
  private drag?: Drag;

  constructor(
    private readonly viewport: Viewport,
    private readonly layers: PageLayers,
    private readonly store: AnnotationStore,
    private readonly editor: AnnotationEditor,
  ) {
    store.watch(({ name, after }) => {
      if (name !== this.name.value) return;
      // An annotation that was removed or is no longer drawn can't keep a frame. During a drag the
      // frame stays, because rebuilding it would remove the grip that has captured the pointer.
      if (!after || !isDrawn(after)) this.select(undefined);
      else if (!this.drag) this.show();
    });
    // The frame is a child of the page's element, so it has to be built again when that page is
    // mounted.
    layers.onMount(({ page }) => {
      if (this.annotation?.pageKey === page.key) this.show();
    });
  }

  get annotation(): Annotation | undefined {
    return this.name.value === undefined ? undefined : this.store.get(this.name.value);
  }

  select(name: string | undefined) {
    const previous = this.name.value;
    if (previous === name) return;
    this.drag = undefined;
    this.isDragging.value = false;
    this.frame?.remove();
    this.frame = undefined;
    this.name.value = name;
    // Reverses `renderInViewer`, which a drag or a slider preview may have called for the
    // annotation that loses the selection.
    if (previous) this.store.renderInEngine(previous);
    this.show();
  }

  /** Scrolls the annotation into the upper part of the viewport. */
  reveal(annotation: Annotation) {
    this.viewport.reveal(this.store.pageIndexOf(annotation), boxOf(annotation.element), 1 / 4);
  }

  /**
   * Builds the frame from scratch. No frame remains if nothing is selected or the page has no view
   * at the moment; an annotation that the user can't change gets a frame without grips.
   */
  private show() {
    this.frame?.remove();
    this.frame = undefined;
    const { annotation } = this;
    const page = annotation && this.store.pageOf(annotation);
    const view = page && this.layers.viewOf(page.key);
    if (!annotation || !page || !view) return;
    this.frame = document.createElement('div');
    this.frame.className = 'selection-frame';
    view.element.append(this.frame);
    const { element } = annotation;
    if (this.editor.canChange(annotation)) {
      if (canMove(element)) {
        this.frame.classList.add('is-movable');
        // Each step starts from the element as it was when the frame was built and uses the whole
        // distance, so rounding can't add up: from (100, 200) to (130, 190) moves it by 30 and
        // -10.
        this.follow(
          this.frame,
          page,
          (start) => (point) => moveAnnotation(element, page, point.x - start.x, point.y - start.y),
        );
      }
      for (const handle of handlesOf(element)) this.addHandle(page, element, handle);
      if (element.name === 'line') for (const end of [0, 1] as const) this.addLineEnd(page, element, end);
    }
    // Must come after the grips are added, since it also places the ends of a line.
    this.updatePosition(element, page);
  }

  private updatePosition(element: XfdfElement, page: PageInfo) {
    if (!this.frame) return;
    Object.assign(this.frame.style, positionOnPage(page, boxOf(element)));
    const [left, top, right, bottom] = applyToBox(pageToView(page), boxOf(element));
    const ends = endsOf(element).map((point) => apply(pageToView(page), point));
    // Places each end as a percentage of the frame: with left 100 and right 300, an end at 250
    // gets 75%. The index matches because `show` adds end 0 before end 1. The minimum of 0.01
    // avoids dividing by zero for a flat box.
    this.frame.querySelectorAll<HTMLElement>('[data-end]').forEach((handle, index) => {
      handle.style.left = `${((ends[index].x - left) / Math.max(0.01, right - left)) * 100}%`;
      handle.style.top = `${((ends[index].y - top) / Math.max(0.01, bottom - top)) * 100}%`;
    });
  }

  private handleElement() {
    const element = document.createElement('div');
    element.className = 'selection-handle';
    this.frame?.append(element);
    return element;
  }

  private addHandle(page: PageInfo, element: XfdfElement, handle: Handle) {
    const dot = this.handleElement();
    // Maps -1, 0 and 1 to 0%, 50% and 100%. A handle with x = 1 and y = -1 sits at the top right,
    // and its slope of -1 gives the cursor `nesw-resize`.
    dot.style.left = `${(handle.x + 1) * 50}%`;
    dot.style.top = `${(handle.y + 1) * 50}%`;
    dot.style.setProperty('--x', String(handle.x));
    dot.style.setProperty('--y', String(handle.y));
    dot.classList.toggle('is-between-sides', handle.x === 0);
    dot.classList.toggle('is-between-edges', handle.y === 0);
    const slope = handle.x * handle.y;
    dot.style.cursor = `${slope > 0 ? 'nwse' : slope < 0 ? 'nesw' : handle.x ? 'ew' : 'ns'}-resize`;
    // Resizing is calculated in view coordinates, so the box and later each pointer position are
    // converted from page coordinates first.
    const seen = applyToBox(pageToView(page), boxOf(element));
    const keepsShape = element.name === 'stamp';
    this.follow(dot, page, () => (point) => {
      const frame: Box = dragFrame(seen, handle, apply(pageToView(page), point), keepsShape);
      return resizeAnnotation(element, page, frame);
    });
  }

  private addLineEnd(page: PageInfo, element: XfdfElement, end: 0 | 1) {
    const dot = this.handleElement();
    dot.dataset.end = String(end);
    this.follow(dot, page, () => (point) => moveLineEnd(element, end, point));
  }

  private pagePoint(event: PointerEvent, page: PageInfo): Point {
    // Looked up by key for every event, because a page's index can change while its key identifies
    // it.
    const index = this.viewport.pages.findIndex(({ key }) => key === page.key);
    return this.viewport.pointOnPage(index, this.viewport.pointOf(event));
  }

  private follow(grip: HTMLElement, page: PageInfo, begin: (start: Point) => Drag['reshape']) {
    let start: { x: number; y: number; drag: Drag } | undefined;
    grip.addEventListener('pointerdown', (event) => {
      if (event.button !== 0 || !event.isPrimary) return;
      // Handles lie inside the frame, which is a grip too. Without this, pressing a handle would
      // also start moving the annotation.
      event.stopPropagation();
      // Keeps the events coming to this grip when the pointer leaves it.
      grip.setPointerCapture(event.pointerId);
      start = { x: event.clientX, y: event.clientY, drag: { reshape: begin(this.pagePoint(event, page)) } };
    });
    grip.addEventListener('pointermove', (event) => {
      if (!start) return;
      event.stopPropagation();
      // Movement below 4 pixels still counts as a tap: 2 across and 3 down is about 3.6. Once the
      // drag has begun, the limit no longer applies.
      if (!this.drag && Math.hypot(event.clientX - start.x, event.clientY - start.y) < 4) return;
      if (!this.drag) this.beginDrag(start.drag);
      if (this.drag !== start.drag) return;
      this.drag.changed = this.drag.reshape(this.pagePoint(event, page));
      this.layers.preview(page, this.drag.changed);
      this.updatePosition(this.drag.changed, page);
    });
    // A cancelled pointer passes false, which drops the change and doesn't count as a tap.
    const end = (isDone: boolean) => (event: PointerEvent) => {
      if (!start) return;
      event.stopPropagation();
      const wasMoved = this.drag === start.drag;
      start = undefined;
      if (wasMoved) this.endDrag(page, isDone);
      // A tap without a drag on the selected annotation opens its thread or its text.
      else if (isDone) this.onSecondTap?.();
    };
    grip.addEventListener('pointerup', end(true));
    grip.addEventListener('pointercancel', end(false));
  }

  /** Shows the changed annotation while the user moves a slider, without saving it. */
  preview(element: XfdfElement) {
    const page = this.annotation && this.store.pageOf(this.annotation);
    if (!page) return;
    this.store.renderInViewer(element.attributes.name);
    this.layers.preview(page, element);
  }

  private beginDrag(drag: Drag) {
    this.drag = drag;
    this.isDragging.value = true;
    if (this.name.value) this.store.renderInViewer(this.name.value);
    drag.before = this.annotation?.element;
  }

  private endDrag(page: PageInfo, isDone: boolean) {
    const { name } = this;
    const { before, changed } = this.drag ?? {};
    // Cleared before the change is made, so that the store's watcher may redraw the frame again.
    this.drag = undefined;
    this.isDragging.value = false;
    const current = this.annotation?.element;
    // Apply only the difference, to keep what another user changed during the drag.
    if (isDone && before && changed && current) this.editor.change([withDifference(current, before, changed)]);
    // `name` is the signal, not a copied string, so this reads the selection as it is after the
    // change.
    if (name.value) this.layers.endPreview(page, name.value);
    this.show();
  }
}
