/*
 * Decides what a tap, double tap, long press or press means by offering it to the parts in a fixed
 * order. A tap goes to redaction areas first, then to form fields or annotations, and last to
 * links. Following a link waits on a timer, which the next tap or double tap cancels.
 */
import type { AnnotationEditor } from './annotations/AnnotationEditor';
import { type Annotation, type AnnotationStore, isDrawn } from './annotations/AnnotationStore';
import { annotationAt, distanceToAnnotation } from './annotations/hitTest';
import { textMarkup } from './annotations/kinds/textMarkup';
import type { AppBridge } from './bridge/AppBridge';
import type { EngineClient } from './engine/EngineClient';
import type { PageLink } from './engine/protocol';
import type { FormFields } from './forms/FormFields';
import type { Redaction } from './redaction/Redaction';
import type { AnnotationSelection } from './selection/AnnotationSelection';
import type { TextSelection } from './selection/TextSelection';
import type { PointerPosition } from './tools/Tool';
import { doubleTapMilliseconds, type Reader } from './view/PointerInput';
import { contains, inflate } from './view/pageSpace';
import type { Viewport } from './view/Viewport';

/**
 * Screen pixels, so the reach of a finger is the same at every zoom. At 2 pixels per point, 12
 * pixels become a tolerance of 6 points.
 */
const tapPixels = 12;
const directHitPixels = 4;
const readingZoom = 2.5;

/**
 * A tap on a signature in a form field means the signature, which couldn't be changed otherwise. Highlights and frames
 * around a field leave it open.
 */
const isAboveFields = ({ element }: Annotation, { point, pixelsPerPoint }: PointerPosition) =>
  !Object.hasOwn(textMarkup, element.name) && distanceToAnnotation(element, point) * pixelsPerPoint <= directHitPixels;

interface Parts {
  bridge: AppBridge;
  engine: EngineClient;
  store: AnnotationStore;
  editor: AnnotationEditor;
  viewport: Viewport;
  annotationSelection: AnnotationSelection;
  textSelection: TextSelection;
  forms: FormFields;
  redaction: Redaction;
  /** False while the first import may still replace the file's annotations. */
  canSelect(): boolean;
}

/** Handles taps, presses and double taps while no tool is active. */
export class DocumentReader implements Reader {
  /**
   * Holds promises, so a second tap on a page shares a request that is still running.
   */
  private readonly links = new Map<number, Promise<PageLink[]>>();
  private linkTimer = 0;

  constructor(private readonly parts: Parts) {}

  forgetLinks() {
    this.links.clear();
  }

  tap(pointer: PointerPosition): boolean {
    const { store, editor, annotationSelection, textSelection, forms, redaction } = this.parts;
    clearTimeout(this.linkTimer);
    // Read before clearing, because a tap that dismisses selected text must not follow a link too.
    const hadText = textSelection.range.value !== undefined;
    textSelection.clear();
    // A tap outside all areas sets this to undefined, which deselects the previous area.
    redaction.selected.value = redaction.areaAt(pointer.page.key, pointer.point)?.id;
    if (redaction.selected.value) return true;
    const tolerance = tapPixels / pointer.pixelsPerPoint;
    const known = store
      .onPage(pointer.page.key)
      .filter((annotation) => isDrawn(annotation) && editor.isSelectable(annotation));
    const annotation = this.parts.canSelect() ? annotationAt(known, pointer.point, tolerance) : undefined;
    forms.leave();
    // The field wins unless the annotation is hit almost exactly. At 2 pixels per point, a
    // signature 1.5 points away (3 pixels) beats the field, but one 4 points away (8 pixels)
    // doesn't, although it is within the tap tolerance.
    if (!(annotation && isAboveFields(annotation, pointer)) && forms.tap(pointer)) {
      annotationSelection.select(undefined);
      return true;
    }
    // Read before the selection changes. A tap that just deselects is used up by that and opens no
    // link.
    const hadSelection = annotationSelection.name.value !== undefined;
    annotationSelection.select(annotation?.name);
    if (annotation || hadSelection) return true;
    if (hadText) return false;
    // The finger may tap again to zoom.
    const delay = pointer.pointerType === 'mouse' ? 0 : doubleTapMilliseconds;
    this.linkTimer = window.setTimeout(() => void this.followLink(pointer), delay);
    return false;
  }

  private async followLink({ page, pageIndex, point, pixelsPerPoint }: PointerPosition) {
    const { engine, bridge, viewport } = this.parts;
    const links = this.links.get(page.key) ?? engine.readLinks(pageIndex);
    this.links.set(page.key, links);
    // If reading fails, the page counts as having no links.
    const known = await links.catch(() => []);
    const linkWithin = (tolerance: number) => known.findLast(({ box }) => contains(inflate(box, tolerance), point));
    // An exact hit goes first, so a neighbour within 4 pixels can't take the tap. Among
    // overlapping links, the last one wins.
    const link = linkWithin(0) ?? linkWithin(4 / pixelsPerPoint);
    if (link?.url !== undefined) void bridge.request('openUrl', link.url).catch(() => undefined);
    else if (link?.destination) viewport.showDestination(link.destination);
  }

  /** Double-clicking with a mouse selects a word. Double-tapping with a finger zooms. */
  doubleTap(pointer: PointerPosition) {
    // The first tap may have started the timer for a link, which would open in the middle of the
    // zoom.
    clearTimeout(this.linkTimer);
    const { viewport, textSelection } = this.parts;
    if (pointer.pointerType === 'mouse') {
      // Beginning and ending at the same position selects the word without a drag.
      const gesture = textSelection.beginWord(pointer);
      gesture.end(pointer);
      return;
    }
    // At a zoom of 1.3 this returns to 1, at 1.2 or less it goes to 2.5, around the tapped
    // position.
    viewport.zoomTo(viewport.zoom.value > 1.2 ? 1 : readingZoom, pointer.window);
  }

  longPress(pointer: PointerPosition) {
    this.parts.annotationSelection.select(undefined);
    return this.parts.textSelection.beginWord(pointer);
  }

  press(pointer: PointerPosition) {
    this.parts.annotationSelection.select(undefined);
    return this.parts.textSelection.beginCharacters(pointer);
  }
}
