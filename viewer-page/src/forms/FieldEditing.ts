import { textFont } from '../annotations/textLayout';
import type { EngineClient } from '../engine/EngineClient';
import type { FormWidget, PageInfo } from '../engine/protocol';
import { rotatedSize } from '../view/layout';
import type { PageLayers } from '../view/PageLayers';
import { positionOnPage } from '../view/pageOverlay';

interface OpenField {
  control: HTMLElement;
  /** What it was opened with. */
  value: string;
  read(): string;
  onFilled(value: string): void;
}

interface FieldPosition {
  page: PageInfo;
  pageIndex: number;
  /** Among the fields of its page. */
  index: number;
}

/** The field that the user writes or chooses in, where it stands on the page. */
export class FieldEditing {
  private open?: OpenField;

  constructor(
    private readonly engine: EngineClient,
    private readonly layers: PageLayers,
  ) {}

  /** `onFilled` hears what another value the field was left with. */
  begin(widget: FormWidget, { page, pageIndex, index }: FieldPosition, onFilled: OpenField['onFilled']) {
    const holder = this.layers.viewOf(page.key)?.element;
    if (!holder) return;
    const spot = () => holder.querySelectorAll<HTMLElement>('.field-spot')[index];
    let isByKeyboard = !!document.activeElement && document.activeElement === spot();
    const { control, read } = widget.kind === 'text' ? makeInput(widget) : makeChoice(widget);
    const pixelsPerPoint = holder.clientWidth / rotatedSize(page).width;
    const height = widget.box[3] - widget.box[1];
    const fontSize = widget.fontSize || Math.min(12, height * 0.65);
    control.className = 'field-edit';
    Object.assign(control.style, {
      ...positionOnPage(page, widget.box),
      font: `${fontSize * pixelsPerPoint}px/1.2 ${textFont}`,
      color: widget.fontColor,
    });
    control.addEventListener('keydown', (event) => {
      isByKeyboard = true;
      this.leaveByKey(event as KeyboardEvent, spot(), widget.isMultiline);
    });
    for (const name of ['pointerdown', 'pointermove', 'pointerup', 'touchstart', 'keydown']) {
      control.addEventListener(name, (event) => event.stopPropagation());
    }
    control.setAttribute('aria-label', widget.fieldName);
    control.addEventListener('blur', () => this.leave());
    holder.append(control);
    this.open = { control, value: read(), read, onFilled };
    control.focus({ preventScroll: true });
    if (control instanceof HTMLSelectElement) {
      if (widget.kind !== 'combo') return;
      // Arrow keys go through the choices one by one.
      control.addEventListener('change', () => !isByKeyboard && this.leave());
      // Not every browser opens the list by itself.
      if (!isByKeyboard) openList(control);
      return;
    }
    // As in every form: what is typed takes the place of what was there.
    if (isByKeyboard && !widget.isMultiline) control.select();
    if (!widget.maxLength) void this.limit(control, widget, pageIndex);
  }

  /** Known before anybody has typed that much. */
  private async limit(control: HTMLInputElement | HTMLTextAreaElement, widget: FormWidget, pageIndex: number) {
    widget.maxLength = await this.engine.readFieldMaxLength(pageIndex, widget.fieldName).catch(() => undefined);
    if (widget.maxLength) control.maxLength = widget.maxLength;
  }

  /** Goes on to the next field, or back to the field's own place on the page. */
  private leaveByKey(event: KeyboardEvent, spot: HTMLElement | undefined, isMultiline: boolean) {
    const { key, shiftKey, isComposing } = event;
    const isDone = key === 'Escape' || (key === 'Enter' && !isMultiline);
    if (isComposing || (key !== 'Tab' && !isDone)) return;
    event.preventDefault();
    const spots = [...document.querySelectorAll<HTMLElement>('.field-spot')];
    const next = spot && !isDone && spots[spots.indexOf(spot) + (shiftKey ? -1 : 1)];
    if (next) {
      this.leave();
      next.focus();
    } else {
      spot?.focus();
      this.leave();
    }
  }

  leave() {
    const { open } = this;
    if (!open) return;
    this.open = undefined;
    const value = open.read();
    open.control.remove();
    if (value !== open.value) open.onFilled(value);
  }
}

function makeInput({ value, isMultiline, isPassword, maxLength }: FormWidget) {
  const control = document.createElement(isMultiline ? 'textarea' : 'input');
  if (control instanceof HTMLInputElement && isPassword) control.type = 'password';
  if (maxLength) control.maxLength = maxLength;
  control.value = value;
  return { control, read: () => control.value };
}

function makeChoice({ options, isMultiSelect, kind, value }: FormWidget) {
  const control = document.createElement('select');
  control.multiple = isMultiSelect;
  if (kind === 'list') control.size = Math.max(2, options.length);
  for (const { label, isSelected } of options) control.add(new Option(label, label, isSelected, isSelected));
  // By itself a browser chooses the first entry of a field that is still empty.
  if (!options.some(({ isSelected }) => isSelected)) control.selectedIndex = -1;
  let chosen = value;
  control.addEventListener('change', () => {
    chosen = Array.from(control.selectedOptions, (option) => option.value).join('\n');
  });
  return { control, read: () => chosen };
}

/** Frames of another origin may not; there the user touches the field once more. */
function openList(control: HTMLSelectElement) {
  try {
    control.showPicker?.();
  } catch {
    control.focus();
  }
}
