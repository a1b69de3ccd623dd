import type { FormFieldChange } from '@/viewer-bridge/document-view/messages';
import { truncateText } from '../annotations/annotationLimits';
import type { FieldHistoryChange, History } from '../annotations/History';
import type { FieldValue } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { FormFieldValue, FormWidget, PageInfo, RedactedFile } from '../engine/protocol';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';
import type { PointerPosition } from '../tools/Tool';
import type { PageLayers } from '../view/PageLayers';
import { contains } from '../view/pageSpace';
import { checkValue } from './checkValue';
import { emptyValue } from './emptyValue';
import { FieldEditing } from './FieldEditing';

/** Lets the user fill in the form fields of the file. */
export class FormFields {
  private readonly widgets = new Map<number, Promise<FormWidget[]>>();
  private readonly ready = new Map<number, FormWidget[]>();
  /** All values that were set since the file was opened, also by other users. */
  private readonly filled = new Map<string, string>();
  /** The values that fields had before the user first changed them. */
  private readonly before = new Map<string, string>();
  private readonly editing: FieldEditing;
  /** Incremented when values change and when the fields of a page are loaded. */
  readonly changes = new Signal(0);

  constructor(
    private readonly engine: EngineClient,
    private readonly bridge: AppBridge,
    private readonly permissions: Permissions,
    private readonly history: History,
    private readonly layers: PageLayers,
    private readonly document: OpenDocument,
  ) {
    this.editing = new FieldEditing(engine, layers);
    layers.onMount(({ page }) => void document.whenPainted().then(() => this.prepare(page.key)));
  }

  /** Loads the fields before the user taps one, because phones open the keyboard only during the tap itself. */
  prepare(pageKey: number) {
    const pageIndex = this.document.indexOfPage(pageKey);
    if (pageIndex < 0 || this.widgets.has(pageKey)) return;
    const reading = this.engine.readWidgets(pageIndex);
    this.widgets.set(pageKey, reading);
    reading.then(
      (widgets) => {
        // Values may have been set while the fields were loading.
        for (const widget of widgets) show(widget, this.filled.get(widget.fieldName));
        this.ready.set(pageKey, widgets);
        if (widgets.length > 0) this.changes.value++;
      },
      () => this.widgets.delete(pageKey),
    );
  }

  /** Sets the values again after PDFium was restarted. */
  async restore() {
    const settings = [...this.filled].map(([fieldName, value]) => ({ fieldName, value }));
    if (settings.length > 0) await this.engine.setFieldValues(settings);
  }

  forgetValues() {
    this.filled.clear();
    this.before.clear();
  }

  forget() {
    this.widgets.clear();
    this.ready.clear();
  }

  onPage(pageKey: number): FormWidget[] {
    return this.ready.get(pageKey) ?? [];
  }

  /** Returns true if the user tapped a field that can be filled in. */
  tap(pointer: PointerPosition): boolean {
    const widget = this.onPage(pointer.page.key).find(({ box }) => contains(box, pointer.point));
    if (!widget || widget.isReadOnly) return false;
    this.fill(widget, pointer.page);
    return true;
  }

  /** Toggles check boxes and radio buttons, and opens an editor for all other fields. */
  fill(widget: FormWidget, page: PageInfo) {
    if (widget.isReadOnly || !this.permissions.ensureCanFillForms()) return;
    const pageIndex = this.document.indexOfPage(page.key);
    if (widget.kind === 'check') this.set(widget, pageIndex, widget.value === widget.onValue ? 'Off' : widget.onValue);
    else if (widget.kind === 'radio') this.set(widget, pageIndex, widget.onValue);
    else {
      const index = this.onPage(page.key).indexOf(widget);
      this.editing.begin(widget, { page, pageIndex, index }, (value) => this.applyTyped(widget, page, value));
    }
  }

  /** Called when a field gets the keyboard focus. The user can type at once. */
  enter(widget: FormWidget, page: PageInfo) {
    const isSwitched = widget.kind === 'check' || widget.kind === 'radio';
    if (!isSwitched && this.permissions.canFillForms) this.fill(widget, page);
  }

  /** Another user may have moved or deleted the page while the field was open. */
  private applyTyped(widget: FormWidget, { key }: PageInfo, value: string) {
    const pageIndex = this.document.indexOfPage(key);
    if (pageIndex >= 0) this.set(widget, pageIndex, value);
    else this.bridge.offerToCopy(value);
  }

  /** Keeps what the user has typed so far. */
  leave() {
    this.editing.leave();
  }

  private set(widget: FormWidget, pageIndex: number, value: string) {
    const change = {
      fieldName: widget.fieldName,
      before: widget.value,
      after: value,
      isSwitch: isSwitch(widget),
      page: pageIndex + 1,
    };
    if (!this.before.has(widget.fieldName)) this.before.set(widget.fieldName, widget.value);
    this.history.add({ annotations: [], fields: [change] });
    this.applyAndEmit([change]);
  }

  private apply(changes: FieldHistoryChange[]) {
    void this.applyValues(changes.map(({ fieldName, after }) => ({ name: fieldName, value: after })));
  }

  private applyAndEmit(changes: FieldHistoryChange[], isUndo = false) {
    this.apply(changes);
    if (changes.length > 0) this.bridge.emit('onFormFieldValueChanged', { fields: changes.map(asFieldChange), isUndo });
  }

  /** Skips fields that another user has changed since. Returns false if none is left. */
  replay(changes: FieldHistoryChange[], isRedo: boolean): boolean {
    const steps = isRedo
      ? changes
      : changes.map((change) => ({ ...change, before: change.after, after: change.before }));
    const open = steps.filter(({ fieldName, before }) => this.valueOf(fieldName) === before);
    if (open.length > 0) this.applyAndEmit(open, !isRedo);
    return open.length > 0;
  }

  private valueOf(fieldName: string) {
    const known = [...this.ready.values()].flat().find((widget) => widget.fieldName === fieldName);
    return known?.value ?? this.filled.get(fieldName);
  }

  /**
   * PDFium has already cleared these fields. Also discards their old values, so that redacted text can't come back.
   * Emits no event, but returns the changes.
   */
  clearRedactedFields(emptied: RedactedFile['clearedFields']) {
    for (const { field } of emptied) this.before.delete(field.fieldName);
    const changes = emptied.map(({ pageIndex, field }) => ({
      fieldName: field.fieldName,
      before: field.value,
      after: emptyValue(field.kind),
      isSwitch: isSwitch(field),
      page: pageIndex + 1,
    }));
    this.apply(changes);
    return changes.map(asFieldChange);
  }

  /** Restores the values that the fields had before the user first changed them. */
  reset(names: string[]) {
    const isKnown = (name: string) => this.before.has(name);
    void this.applyValues(names.filter(isKnown).map((name) => ({ name, value: this.before.get(name) ?? '' })));
  }

  /**
   * Emits no events, as needed for remote changes. Truncates long values, because PDFium would block while laying them
   * out.
   */
  async applyValues(values: FieldValue[]) {
    if (values.length === 0) return;
    const settings = values.map(({ name, value }) => ({ fieldName: name, value: truncateText(value) }));
    for (const { fieldName, value } of settings) this.filled.set(fieldName, value);
    // Update loaded fields at once, because the next tap must not start from the old value.
    this.showValues(settings);
    // Every viewer calculates the same values, so they aren't emitted.
    const { pageKeys, calculated } = await this.engine.setFieldValues(settings);
    if (calculated.length > 0) this.showValues(calculated);
    for (const key of new Set(pageKeys)) this.layers.redraw(key);
  }

  private showValues(settings: FormFieldValue[]) {
    for (const widget of [...this.ready.values()].flat()) {
      show(widget, settings.find(({ fieldName }) => fieldName === widget.fieldName)?.value);
    }
    this.changes.value++;
  }
}

function show(widget: FormWidget, value: string | undefined) {
  if (value === undefined) return;
  widget.value = isSwitch(widget) ? (checkValue(value, new Set([widget.onValue])) ?? value) : value;
  const chosen = new Set(value.split('\n'));
  for (const option of widget.options) option.isSelected = chosen.has(option.label);
}

const asFieldChange = ({ fieldName, after, isSwitch, page }: FieldHistoryChange): FormFieldChange => ({
  fieldName,
  fieldValue: isSwitch ? after !== 'Off' : after,
  page,
});

const isSwitch = ({ kind, isOneOfSeveral }: FormWidget) => kind === 'check' && !isOneOfSeveral;
