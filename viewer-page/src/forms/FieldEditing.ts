import { textFont } from '../annotations/textLayout';
import type { EngineClient } from '../engine/EngineClient';
import type { FormWidget, PageInfo } from '../engine/protocol';
import { rotatedSize } from '../view/layout';
import type { PageLayers } from '../view/PageLayers';
import { positionOnPage } from '../view/pageOverlay';

interface OpenField {
  control: HTMLElement;
  /** The initial value. */
  value: string;
  read(): string;
  onFilled(value: string): void;
}

interface FieldPosition {
  page: PageInfo;
  pageIndex: number;
  /** Position among the fields of its page. */
  index: number;
}

/** Places an HTML control over the form field that the user edits. */
export class FieldEditing {
  private open?: OpenField;

  constructor(
    private readonly engine: EngineClient,
    private readonly layers: PageLayers,
  ) {}

  /** Calls `onFilled` when the user leaves the field with a different value. */
  begin(widget: FormWidget, { page, pageIndex, index }: FieldPosition, onFilled: OpenField['onFilled']) {
    const holder = this.layers.viewOf(page.key)?.element;
    if (!holder) return;
    const spot = () => holder.querySelectorAll<HTMLElement>('.field-spot')[index];
    let isByKeyboard = !!document.activeElement && document.activeElement === spot();
    const { control, read } = widget.kind === 'text' || widget.isEditable ? makeInput(widget) : makeChoice(widget);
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
    control.setAttribute('aria-label', widget.label);
    control.addEventListener('blur', () => this.leave());
    holder.append(control);
    if (widget.isEditable) holder.append(makeSuggestions(control, widget));
    this.open = { control, value: read(), read, onFilled };
    control.focus({ preventScroll: true });
    if (control instanceof HTMLSelectElement) {
      if (widget.kind !== 'combo') return;
      // With the keyboard, each arrow key changes the value, so the list must stay open.
      control.addEventListener('change', () => !isByKeyboard && this.leave());
      // Some browsers don't open the list on focus.
      if (!isByKeyboard) openList(control);
      return;
    }
    // As in HTML forms, typing replaces the text of a field that was reached by keyboard.
    if (isByKeyboard && !widget.isMultiline) control.select();
    if (!widget.maxLength) void this.limit(control, widget, pageIndex);
  }

  /** Finding the limit is slow, so it is set while the user is already typing. */
  private async limit(control: HTMLInputElement | HTMLTextAreaElement, widget: FormWidget, pageIndex: number) {
    widget.maxLength = await this.engine.readFieldMaxLength(pageIndex, widget.fieldName).catch(() => undefined);
    if (widget.maxLength) control.maxLength = widget.maxLength;
  }

  /** Moves the focus to the next field, or back to the field on the page. */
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
    if (open.control instanceof HTMLInputElement) open.control.list?.remove();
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

/** The options of a combo box in which the user can also type. */
function makeSuggestions(control: HTMLElement, { options }: FormWidget) {
  const list = document.createElement('datalist');
  list.id = 'field-suggestions';
  list.append(...options.map(({ label }) => new Option(label, label)));
  control.setAttribute('list', list.id);
  return list;
}

function makeChoice({ options, isMultiSelect, kind, value }: FormWidget) {
  const control = document.createElement('select');
  control.multiple = isMultiSelect;
  if (kind === 'list') control.size = Math.max(2, options.length);
  for (const { label, isSelected } of options) control.add(new Option(label, label, isSelected, isSelected));
  // Browsers preselect the first option, even if the field is empty.
  if (!options.some(({ isSelected }) => isSelected)) control.selectedIndex = -1;
  let chosen = value;
  control.addEventListener('change', () => {
    chosen = Array.from(control.selectedOptions, (option) => option.value).join('\n');
  });
  return { control, read: () => chosen };
}

/** `showPicker` throws in cross-origin iframes. The user has to tap the field again there. */
function openList(control: HTMLSelectElement) {
  try {
    control.showPicker?.();
  } catch {
    control.focus();
  }
}
