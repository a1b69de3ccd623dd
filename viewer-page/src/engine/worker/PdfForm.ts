import {
  PDF_FORM_FIELD_FLAG as Flag,
  flagsToNames,
  type PdfAnnotationFlagName,
  PdfAnnotationSubtype,
  type PdfDocumentObject,
  type PdfWidgetAnnoField,
  type PdfWidgetAnnoObject,
  PDF_FORM_FIELD_TYPE as Type,
} from '@embedpdf/models';
import { canEngineWrite } from '../../annotations/textLayout';
import { checkValue } from '../../forms/checkValue';
import { emptyValue } from '../../forms/emptyValue';
import { type Box, overlaps } from '../../view/pageSpace';
import { boxFromEngine } from '../engineSpace';
import type { ChangedFields, FieldKind, FormFieldValue, FormWidget, RedactedFile } from '../protocol';
import type { FileAnnotations } from './annotations/FileAnnotations';
import { calculate, type NumberField } from './calculation';
import { drawAs, isComb, replaceFieldAppearance } from './fieldAppearance';
import { readFieldScripts } from './fieldScripts';
import { keyOfPage, pageInfoOf } from './openFile';
import { isDistinctive, PhraseMatcher } from './PhraseMatcher';
import {
  forEachAnnotation,
  type PageHandle,
  type Pdfium,
  readWideText,
  toPromise,
  withAnnotationNamed,
  withFormEnvironment,
  withPage,
  withWideText,
} from './pdfium';

const kinds: Partial<Record<Type, FieldKind>> = {
  [Type.TEXTFIELD]: 'text',
  [Type.CHECKBOX]: 'check',
  [Type.RADIOBUTTON]: 'radio',
  [Type.COMBOBOX]: 'combo',
  [Type.LISTBOX]: 'list',
};

/** Only scripts use the other fields. */
const isVisible = ({ flags = [] }: { flags?: PdfAnnotationFlagName[] }) =>
  !flags.includes('hidden') && !flags.includes('noView');

/** A field that accepts this many characters has no limit. */
const maxProbedLength = 1000;

/** Reads only the flags, which is fast. For everything else, PDFium reads the whole form for each page. */
function readFlags(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number) {
  const { raw } = pdfium;
  const found: { flags: PdfAnnotationFlagName[] }[] = [];
  forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
    if (raw.FPDFAnnot_GetSubtype(annotation) !== PdfAnnotationSubtype.WIDGET) return;
    found.push({ flags: flagsToNames(raw.FPDFAnnot_GetFlags(annotation)) });
  });
  return found;
}

/** The form of the open file. A field can have several widgets, which all show its value. */
export class PdfForm {
  private readonly widgets = new Map<number, PdfWidgetAnnoObject[]>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    private readonly annotations: Pick<FileAnnotations, 'prepare' | 'oversizedFieldValues' | 'generatedAppearances'>,
    /**
     * Cleared check boxes and radio buttons: the object number of each field, by name. If the field has labels (`Opt`),
     * PDFium keeps the old value, so it is only cleared in the saved file.
     */
    readonly clearedFields = new Map<string, number>(),
    /** True if any field has got another value since the file was opened. */
    public isChanged = false,
  ) {}

  /** Returns a function that recreates the present state for a backup of the file, which is loaded after a failure. */
  snapshot(): (file: PdfDocumentObject, annotations: FileAnnotations) => PdfForm {
    const { isChanged } = this;
    const clearedFields = new Map(this.clearedFields);
    return (file, annotations) => new PdfForm(this.pdfium, file, annotations, clearedFields, isChanged);
  }

  count(): number {
    return this.file.pages.reduce((sum, { index }) => sum + readFlags(this.pdfium, this.file, index).length, 0);
  }

  async names(isMeant = (_widget: PdfWidgetAnnoObject) => true): Promise<Set<string>> {
    const names = new Set<string>();
    for (const { index } of this.file.pages) {
      for (const widget of await this.onPage(index)) if (isMeant(widget)) names.add(widget.field.name);
    }
    return names;
  }

  /** Call this when page indexes or values have changed. */
  clearCache() {
    this.widgets.clear();
  }

  private async onPage(pageIndex: number): Promise<PdfWidgetAnnoObject[]> {
    const known = this.widgets.get(pageIndex);
    if (known) return known;
    const hasSome = readFlags(this.pdfium, this.file, pageIndex).length > 0;
    const page = this.file.pages[pageIndex];
    if (hasSome) this.annotations.prepare(keyOfPage(page));
    const widgets = hasSome ? await toPromise(this.pdfium.native.getPageAnnoWidgets(this.file, page)) : [];
    this.widgets.set(pageIndex, widgets);
    return widgets;
  }

  /**
   * Returns the names of fields whose check boxes may have different "on" values. Includes fields with more check boxes
   * on other pages, which may not be loaded yet.
   */
  private findExclusiveCheckboxes(pageIndex: number, widgets: PdfWidgetAnnoObject[]): Set<string> {
    const onValues = onValuesByField(widgets);
    const checks = widgets.filter(({ field }) => field.type === Type.CHECKBOX);
    const { raw } = this.pdfium;
    const isElsewhereToo = (formHandle: number, pagePtr: number, { id, field }: PdfWidgetAnnoObject) => {
      const count = (annotation: number) => raw.FPDFAnnot_GetFormControlCount(formHandle, annotation);
      const controlCount = withAnnotationNamed(this.pdfium, pagePtr, id, count) ?? 0;
      return controlCount > checks.filter((other) => other.field.name === field.name).length;
    };
    const findOn = (page: PageHandle) =>
      page.withFormHandle((formHandle) =>
        checks.filter(
          (widget) =>
            (onValues.get(widget.field.name)?.size ?? 0) > 1 || isElsewhereToo(formHandle, page.pagePtr, widget),
        ),
      );
    const found = checks.length > 0 ? withPage(this.pdfium, this.file, pageIndex, findOn) : [];
    return new Set(found.map(({ field }) => field.name));
  }

  /**
   * Returns the maximum length of a text field. If the field and its widget are separate objects, PDFium doesn't return
   * the limit, so this types a long text and counts what the field accepts. That is too slow for all fields of a page.
   */
  async readMaxLength(pageIndex: number, fieldName: string): Promise<number | undefined> {
    const widget = (await this.onPage(pageIndex)).find(({ field }) => field.name === fieldName);
    if (widget?.field.type !== Type.TEXTFIELD) return undefined;
    const { id, field } = widget;
    if (field.maxLen) return field.maxLen;
    const { raw } = this.pdfium;
    return withPage(this.pdfium, this.file, pageIndex, (page) =>
      page.withFormHandle((formHandle) =>
        withAnnotationNamed(this.pdfium, page.pagePtr, id, (annotation) => {
          if (raw.EPDFAnnot_GetObjectNumber(annotation) === field.fieldObjectId) return undefined;
          const value = readWideText(this.pdfium, (text, size) =>
            raw.EPDFAnnot_GetFormFieldRawValue(formHandle, annotation, text, size),
          );
          // Typing the value again would change its line breaks.
          if (/[\r\n]/.test(value)) return undefined;
          raw.FORM_SetFocusedAnnot(formHandle, annotation);
          const type = (text: string) => {
            raw.FORM_SelectAllText(formHandle, page.pagePtr);
            withWideText(this.pdfium, text, (words) => raw.FORM_ReplaceSelection(formHandle, page.pagePtr, words));
          };
          type('x'.repeat(maxProbedLength));
          const length = raw.FORM_GetFocusedText(formHandle, page.pagePtr, 0, 0) / 2 - 1;
          type(value);
          raw.FORM_ForceToKillFocus(formHandle);
          if (value.length > length) this.write(widget, value);
          return length > 0 && length < maxProbedLength ? length : undefined;
        }),
      ),
    );
  }

  /** Returns the fields that the user can see. */
  async read(pageIndex: number): Promise<FormWidget[]> {
    return this.readWhere(pageIndex, isVisible);
  }

  private async readWhere(pageIndex: number, isMeant: (widget: PdfWidgetAnnoObject) => boolean): Promise<FormWidget[]> {
    const page = pageInfoOf(this.file.pages[pageIndex]);
    const widgets = await this.onPage(pageIndex);
    const exclusive = this.findExclusiveCheckboxes(pageIndex, widgets);
    return widgets.filter(isMeant).flatMap((widget): FormWidget[] => {
      const { field, rect, exportValue = 'Yes', fontSize, fontColor } = widget;
      const kind = kinds[field.type];
      if (!kind) return [];
      const has = (flag: Flag) => (field.flag & flag) !== 0;
      return [
        {
          fieldName: field.name,
          label: field.alternateName || field.name,
          kind,
          box: boxFromEngine(page, rect),
          value: this.clearedFields.has(field.name) ? 'Off' : shownValue(field),
          onValue: exportValue,
          isOneOfSeveral: exclusive.has(field.name),
          options: 'options' in field ? field.options : [],
          isMultiline: has(Flag.TEXT_MULTIPLINE),
          isPassword: has(Flag.TEXT_PASSWORD),
          isMultiSelect: has(Flag.CHOICE_MULTL_SELECT),
          isEditable: kind === 'combo' && has(Flag.CHOICE_EDIT),
          isReadOnly: has(Flag.READONLY),
          maxLength: 'maxLen' in field ? field.maxLen : undefined,
          fontSize,
          fontColor,
        },
      ];
    });
  }

  /** Clears the fields under the boxes. Returns them with their old values. */
  async clearUnder(pageIndex: number, boxes: Box[]): Promise<FormWidget[]> {
    const widgets = await this.readWhere(pageIndex, () => true);
    /** Of a group of buttons, the checked one may be elsewhere. It stays. */
    const isOtherChecked = ({ fieldName, value, onValue }: FormWidget) =>
      value !== onValue && widgets.some((other) => other.fieldName === fieldName && other.onValue === value);
    const covered = widgets.filter(
      (widget) =>
        widget.value !== emptyValue(widget.kind) &&
        boxes.some((area) => overlaps(area, widget.box)) &&
        !isOtherChecked(widget),
    );
    await this.empty(covered);
    return [...new Map(covered.map((field) => [field.fieldName, field])).values()];
  }

  /** Clears invisible fields that repeat redacted text. Returns them with their old values. */
  async clearHidden(words: string[]): Promise<RedactedFile['clearedFields']> {
    const matcher = new PhraseMatcher(words.filter(isDistinctive));
    const found: RedactedFile['clearedFields'] = [];
    for (const { index: pageIndex } of this.file.pages) {
      if (readFlags(this.pdfium, this.file, pageIndex).every(isVisible)) continue;
      const repeating = await this.readWhere(
        pageIndex,
        (widget) => !isVisible(widget) && matcher.matches(widget.field.value),
      );
      found.push(...repeating.map((field) => ({ pageIndex, field })));
    }
    if (found.length === 0) return [];
    const seen = await this.names(isVisible);
    const clearedFields = found.filter(({ field }) => !seen.has(field.fieldName));
    await this.empty(clearedFields.map(({ field }) => field));
    return clearedFields;
  }

  private async empty(fields: FormWidget[]) {
    // Avoid this if possible, because it reads all pages.
    if (fields.length > 0)
      await this.apply(fields.map(({ fieldName, kind }) => ({ fieldName, value: emptyValue(kind) })));
    // The redaction may remove other fields.
    else this.clearCache();
  }

  /**
   * Sets a value that PDFium can't choose or type into the field: none in a group of radio buttons, text in a combo box
   * that isn't among the options, text that exceeds the limit, or characters such as emoji.
   */
  private write(widget: PdfWidgetAnnoObject, value: string) {
    const { raw } = this.pdfium;
    withPage(this.pdfium, this.file, widget.pageIndex, (page) =>
      page.withFormHandle((formHandle) =>
        withAnnotationNamed(this.pdfium, page.pagePtr, widget.id, (annotation) => {
          withWideText(this.pdfium, value, (text) => raw.EPDFAnnot_SetFormFieldValue(formHandle, annotation, text));
          // Buttons already have an appearance for each state.
          if (isButton(widget)) {
            this.clearedFields.set(widget.field.name, raw.EPDFAnnot_GetFormFieldObjectNumber(formHandle, annotation));
            return;
          }
          // Otherwise, PDFium would keep the appearance with the old value.
          raw.FPDFAnnot_SetAP(annotation, 0, 0);
          raw.EPDFAnnot_GenerateFormFieldAP(annotation);
        }),
      ),
    );
  }

  /** PDFium draws codes instead of labels, and omits most characters. Call this when it has drawn the field. */
  private async correctAppearance(widget: PdfWidgetAnnoObject, field = widget.field) {
    if (field.type !== Type.TEXTFIELD && field.type !== Type.COMBOBOX) return;
    if (field.flag & Flag.TEXT_PASSWORD && field.type === Type.TEXTFIELD) return;
    const value = shownValue(field);
    if (!canEngineWrite(value)) await replaceFieldAppearance(this.pdfium, this.file, widget, value);
    else if (field.type === Type.COMBOBOX || isComb(field)) drawAs(this.pdfium, this.file, widget, value);
  }

  /** Draws the values of all fields, and buttons without an appearance. Call this if the file leaves it to viewers. */
  async draw() {
    const { pdfium, file, annotations } = this;
    const { raw } = pdfium;
    for (const page of file.pages) annotations.oversizedFieldValues.truncatePage(keyOfPage(page), page.index);
    const unfinishedPages = new Set<number>();
    const forEachField = (index: number, use: (annotation: number) => void) =>
      forEachAnnotation(pdfium, file, index, (annotation) => {
        if (raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) use(annotation);
      });
    withFormEnvironment(pdfium, file, (form) => {
      for (const { index } of file.pages) {
        forEachField(index, (annotation) => {
          const type = raw.FPDFAnnot_GetFormFieldType(form, annotation);
          const flag = raw.FPDFAnnot_GetFormFieldFlags(form, annotation);
          const hasValue = typedOrChosen.has(type);
          if (!hasValue && raw.FPDFAnnot_HasKey(annotation, 'AP')) return;
          const isFilled = raw.EPDFAnnot_GetFormFieldRawValue(form, annotation, 0, 0) > 2;
          raw.FPDFAnnot_SetAP(annotation, 0, 0);
          if (!isComb({ type, flag })) raw.EPDFAnnot_GenerateFormFieldAP(annotation);
          // If the form lacks fonts, PDFium only draws the field when it loads the page.
          const isDrawn = raw.FPDFAnnot_HasKey(annotation, 'AP');
          if (!isDrawn || (isFilled && hasValue)) unfinishedPages.add(index);
        });
      }
    });
    for (const index of unfinishedPages) {
      for (const widget of await this.onPage(index)) await this.correctAppearance(widget);
      forEachField(index, (annotation) => annotations.generatedAppearances.keep(annotation));
    }
  }

  /** Also sets the fields that depend on these. */
  async set(settings: FormFieldValue[]): Promise<ChangedFields> {
    const pageKeys = await this.apply(settings);
    const calculated = await this.calculate();
    if (calculated.length > 0) pageKeys.push(...(await this.apply(calculated)));
    return { pageKeys, calculated };
  }

  private async calculate(): Promise<FormFieldValue[]> {
    const { calculations, separators } = readFieldScripts(this.pdfium, this.file);
    if (calculations.size === 0) return [];
    const fields = new Map<string, NumberField>();
    for (const page of this.file.pages) {
      for (const { field } of await this.onPage(page.index)) {
        const { name } = field;
        const decimalSeparator = separators.get(name) ?? '.';
        fields.set(name, { value: shownValue(field), decimalSeparator, calculation: calculations.get(name) });
      }
    }
    return Array.from(calculate(fields), ([fieldName, value]) => ({ fieldName, value }));
  }

  /** Returns the keys of the pages that have changed. */
  private async apply(settings: FormFieldValue[]): Promise<number[]> {
    const values = new Map(settings.map(({ fieldName, value }) => [fieldName, value]));
    const changed = new Set<number>();
    const pages = [];
    for (const page of this.file.pages) pages.push(await this.onPage(page.index));
    const onValues = onValuesByField(pages.flat());
    for (const page of this.file.pages) {
      for (const widget of await this.onPage(page.index)) {
        const value = values.get(widget.field.name);
        const onValuesOfField = onValues.get(widget.field.name) ?? new Set();
        const field = value === undefined ? undefined : withValue(widget, value, onValuesOfField);
        if (!field) continue;
        this.isChanged ||= field.value !== shownValue(widget.field);
        if (isWrittenDirectly(field)) {
          this.write(widget, field.value);
        } else {
          this.clearedFields.delete(field.name);
          await toPromise(this.pdfium.native.setFormFieldState(this.file, page, widget, field)).catch(() => undefined);
        }
        await this.correctAppearance(widget, field);
        withPage(this.pdfium, this.file, page.index, ({ pagePtr }) =>
          withAnnotationNamed(this.pdfium, pagePtr, widget.id, (annotation) =>
            this.annotations.generatedAppearances.keep(annotation),
          ),
        );
        changed.add(keyOfPage(page));
      }
    }
    this.clearCache();
    return [...changed];
  }
}

const typedOrChosen = new Set<Type>([Type.TEXTFIELD, Type.COMBOBOX, Type.LISTBOX]);
const buttons = new Set<Type>([Type.PUSHBUTTON, Type.CHECKBOX, Type.RADIOBUTTON]);
const isButton = ({ field }: PdfWidgetAnnoObject) => buttons.has(field.type);

/** See `write`. */
function isWrittenDirectly(field: PdfWidgetAnnoField): boolean {
  if (field.type === Type.TEXTFIELD) return /[\ud800-\udfff]/.test(field.value);
  if (field.type === Type.COMBOBOX) return !field.options.some(({ isSelected }) => isSelected);
  return buttons.has(field.type) && field.value === 'Off';
}

/** The file may contain codes for the labels in a list. */
function shownValue(field: PdfWidgetAnnoField): string {
  const chosen =
    'options' in field && !buttons.has(field.type) ? field.options.filter((option) => option.isSelected) : [];
  return chosen.length > 0 ? chosen.map(({ label }) => label).join('\n') : field.value;
}

function onValuesByField(widgets: PdfWidgetAnnoObject[]): Map<string, Set<string>> {
  const found = new Map<string, Set<string>>();
  for (const { field, exportValue = 'Yes' } of widgets) {
    found.set(field.name, (found.get(field.name) ?? new Set()).add(exportValue));
  }
  return found;
}

/** Returns undefined if the value doesn't fit the field, or if nothing changes. */
function withValue(
  { field, exportValue = 'Yes' }: PdfWidgetAnnoObject,
  value: string,
  onValues: ReadonlySet<string>,
): PdfWidgetAnnoField | undefined {
  switch (field.type) {
    case Type.TEXTFIELD:
      return { ...field, value };
    case Type.CHECKBOX: {
      const state = checkValue(value, onValues);
      return state === undefined ? undefined : { ...field, value: state };
    }
    case Type.RADIOBUTTON:
      // PDFium switches off the other radio buttons of the group.
      return value === exportValue || value === 'Off' ? { ...field, value } : undefined;
    case Type.COMBOBOX:
    case Type.LISTBOX: {
      const chosen = new Set(value.split('\n'));
      return {
        ...field,
        value,
        options: field.options.map((option) => ({ ...option, isSelected: chosen.has(option.label) })),
      };
    }
    default:
      return undefined;
  }
}
