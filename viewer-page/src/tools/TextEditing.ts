import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationStore } from '../annotations/AnnotationStore';
import { type AnnotationStyle, styleOf, withStyle } from '../annotations/annotationStyle';
import { boxOf } from '../annotations/geometry';
import { backgroundOf, heightOfText } from '../annotations/textBlock';
import { positionOf, roomForText, type TextPosition, withTextBox } from '../annotations/textBox';
import { lineOffsets, naturalWidth, textFont, tolerance } from '../annotations/textLayout';
import { type Rotation, rotationOf, uprightMatrix, uprightSize, withRotation } from '../annotations/upright';
import { childNamed, makeElement, textOf, withChild, type XfdfElement } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import type { PageInfo } from '../engine/protocol';
import { rotatedSize } from '../view/layout';
import type { PageLayers } from '../view/PageLayers';
import { apply, type Point, pageToView } from '../view/pageSpace';
import type { Viewport } from '../view/Viewport';

interface OpenEdit {
  page: PageInfo;
  position: TextPosition;
  isNew: boolean;
  /** The annotation when editing began, with later style changes. */
  element: XfdfElement;
  style?: AnnotationStyle;
  field: HTMLTextAreaElement;
  stopWatching(): void;
}

/** Creates a text without a position. */
export const textElement = (text: string, rotation: Rotation, style: AnnotationStyle): XfdfElement =>
  withStyle(withRotation(makeElement('freetext', {}, makeElement('contents', {}, text)), rotation), style);

/** Centres the first line vertically on the tap. */
export function cornerForTouch(page: PageInfo, point: Point, { width: fontSize }: AnnotationStyle): Point {
  const [, , c, d] = uprightMatrix([0, 0, 0, 0], page.turns);
  return { x: point.x - c * fontSize * 0.6, y: point.y - d * fontSize * 0.6 };
}

/** Edits text directly on the page. */
export class TextEditing {
  private open?: OpenEdit;

  constructor(
    private readonly viewport: Viewport,
    private readonly layers: PageLayers,
    private readonly store: AnnotationStore,
    private readonly editor: AnnotationEditor,
    private readonly bridge: AppBridge,
  ) {}

  get isOpen() {
    return this.open !== undefined;
  }

  beginNew(page: PageInfo, point: Point, style: AnnotationStyle) {
    this.beginAt(page, cornerForTouch(page, point, style), style);
  }

  private beginAt(page: PageInfo, corner: Point, style: AnnotationStyle) {
    this.start(page, { corner }, textElement('', page.turns, style), true);
  }

  beginChange(name: string) {
    const annotation = this.store.get(name);
    const page = annotation && this.store.pageOf(annotation);
    if (!annotation || !page || !this.editor.canChange(annotation)) return;
    this.store.renderInViewer(name);
    this.start(page, positionOf(annotation.element), annotation.element, false);
  }

  private start(page: PageInfo, position: TextPosition, element: XfdfElement, isNew: boolean) {
    this.finish();
    const holder = this.layers.viewOf(page.key)?.element;
    if (!holder) return;
    // Hide the annotation after the layer has redrawn it, at the end of this task.
    if (!isNew) queueMicrotask(() => this.layers.hide(page, element.attributes.name));
    const field = document.createElement('textarea');
    field.className = 'text-edit';
    field.value = textOf(childNamed(element, 'contents'));
    field.spellcheck = false;
    field.wrap = 'soft';
    field.dir = 'auto';
    field.setAttribute('aria-label', 'Text');
    const stopWatching = this.viewport.moves.watch(() => this.updateField());
    this.open = { page, position, element, field, isNew, stopWatching };
    field.addEventListener('input', () => this.updateField());
    field.addEventListener('blur', () => this.finish());
    field.addEventListener('keydown', (event) => {
      event.stopPropagation();
      // Takes the focus from the field, which finishes the text. Keyboard users continue on the page.
      if (event.key === 'Escape') this.viewport.element.focus({ preventScroll: true });
    });
    for (const name of ['pointerdown', 'pointermove', 'pointerup', 'touchstart'] as const) {
      field.addEventListener(name, (event) => event.stopPropagation());
    }
    holder.append(field);
    this.updateField();
    // Phones open the keyboard only if the field gets the focus during the touch event.
    field.focus({ preventScroll: true });
    setTimeout(() => field.scrollIntoView({ block: 'nearest', inline: 'nearest' }), 350);
  }

  /** Moves and styles the field so that it looks like the finished annotation, also on rotated pages. */
  private updateField() {
    if (!this.open) return;
    const { page, position, element, field } = this.open;
    const size = rotatedSize(page);
    const scale = (this.layers.viewOf(page.key)?.element.clientWidth ?? size.width) / size.width;
    const { color, width: fontSize, opacity } = styleOf(element);
    const { corner, width } = roomForText(element, field.value || ' ', position, page);
    const { line, fill = '' } = backgroundOf(element);
    const height = heightOfText(element, field.value, width, uprightSize(boxOf(element), rotationOf(element)).height);
    const seen = apply(pageToView(page), corner);
    // Extra width for the cursor, up to the edge of the page to avoid scrolling. It must not change the line breaks.
    const isWrapped = position.width !== undefined || width < naturalWidth(field.value, fontSize);
    const spare = isWrapped ? tolerance : Math.max(0, Math.min(fontSize * 0.7, size.width - seen.x - width));
    const { step } = lineOffsets(fontSize);
    Object.assign(field.style, {
      left: `${(seen.x / size.width) * 100}%`,
      top: `${(seen.y / size.height) * 100}%`,
      width: `${(width + spare) * scale}px`,
      height: `${height * scale}px`,
      padding: `${line * scale}px`,
      background: fill,
      fontFamily: textFont,
      fontSize: `${fontSize * scale}px`,
      lineHeight: `${step * scale}px`,
      color,
      opacity: String(opacity),
      transform: `rotate(${(page.turns - rotationOf(element)) * 90}deg)`,
    });
  }

  /** Applies a new style to the text that is being edited. */
  restyle(style: AnnotationStyle) {
    if (!this.open) return;
    this.open.element = withStyle(this.open.element, style);
    this.open.style = style;
    this.updateField();
  }

  /** Lets the user continue typing when another user rotates the page, and copy the text when the page is deleted. */
  whilePagesChange(change: () => void) {
    const { open } = this;
    const page = open && this.store.pageOf({ pageKey: open.page.key });
    if (!open || page?.turns === open.page.turns) {
      change();
      return;
    }
    const { position, element, field, isNew } = open;
    const { value, selectionStart, selectionEnd } = field;
    this.close();
    change();
    if (!page) {
      if (value.trim() && value !== textOf(childNamed(element, 'contents'))) this.bridge.offerToCopy(value.trim());
      return;
    }
    if (isNew) this.beginAt(page, position.corner, styleOf(element));
    else this.start(page, position, element, false);
    const next = this.open as OpenEdit | undefined;
    if (next) {
      next.field.value = value;
      next.field.setSelectionRange(selectionStart, selectionEnd);
      this.updateField();
      return;
    }
    // The page isn't mounted, so the user can't continue. Save the text.
    this.open = open;
    this.finish();
  }

  private close() {
    const { open } = this;
    this.open = undefined;
    open?.stopWatching();
    open?.field.remove();
    return open;
  }

  finish() {
    const open = this.close();
    if (!open) return;
    const { field, element, page, position, isNew } = open;
    const text = field.value.trimEnd();
    const { name } = element.attributes;
    const current = this.store.get(name);
    const isRewritten = text !== textOf(childNamed(element, 'contents'));
    if (isNew || !current) {
      // If another user has deleted the annotation meanwhile, the edited text is saved as a new one.
      const added = textElement(text, rotationOf(element), styleOf(element));
      if (text && isRewritten) this.editor.add(withTextBox(added, position, page), page.key);
      return;
    }
    if (!text && isRewritten) this.editor.remove([name]);
    else if (isRewritten || open.style) {
      const restyled = open.style ? withStyle(current.element, open.style) : current.element;
      const rewritten = withChild(restyled, 'contents', makeElement('contents', {}, text));
      this.editor.change([withTextBox(rewritten, position, page)]);
    }
    this.store.renderInEngine(name);
    this.layers.endPreview(page, name);
  }
}
