/*
 * Lists the form fields of an open PDF page by page and writes new values into them. Widgets are
 * fetched from the engine once per page and kept by page index, which reading and setting share.
 * Reading turns them into plain descriptions with boxes in page coordinates. Setting looks up each
 * widget's field name among the given values, works out the field's new state and hands it to the
 * engine, then drops what was kept so that the next read fetches it anew.
 */
import {
  PDF_FORM_FIELD_FLAG as Flag,
  PdfAnnotationSubtype,
  type PdfDocumentObject,
  type PdfWidgetAnnoField,
  type PdfWidgetAnnoObject,
  PDF_FORM_FIELD_TYPE as Type,
} from '@embedpdf/models';
import { canEngineWrite } from '../../annotations/textLayout';
import type { FieldKind, FieldSetting, FormWidget } from '../protocol';
import { showFieldText } from './fieldPicture';
import { keyOfPage } from './openFile';
import { documentPointer, type Pdfium, settle } from './pdfium';

/**
 * Widgets whose field type has no entry here are left out when a page is read.
 */
const kinds: Partial<Record<Type, FieldKind>> = {
  [Type.TEXTFIELD]: 'text',
  [Type.CHECKBOX]: 'check',
  [Type.RADIOBUTTON]: 'radio',
  [Type.COMBOBOX]: 'combo',
  [Type.LISTBOX]: 'list',
};

/** Goes through the pages without parsing them. */
function countWidgets(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number): number {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  let widgets = 0;
  for (let index = raw.EPDFPage_GetAnnotCountRaw(document, pageIndex) - 1; index >= 0; index--) {
    const annotation = raw.EPDFPage_GetAnnotRaw(document, pageIndex, index);
    if (!annotation) continue;
    if (raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) widgets++;
    // Each annotation that was opened has to be closed again, whether it is a widget or not.
    raw.FPDFPage_CloseAnnot(annotation);
  }
  return widgets;
}

/** The form of the open file. A field may stand in several places, and all of them show what one is given. */
export class FormFile {
  private readonly widgets = new Map<number, PdfWidgetAnnoObject[]>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
  ) {}

  count(): number {
    return this.file.pages.reduce((sum, { index }) => sum + countWidgets(this.pdfium, this.file, index), 0);
  }

  /** Pages got other numbers, or a value changed. */
  forget() {
    this.widgets.clear();
  }

  /**
   * Counts first, so that the engine is asked for widgets only where a page has some. Empty
   * results are kept too, which spares such pages a second count.
   */
  private async onPage(pageIndex: number): Promise<PdfWidgetAnnoObject[]> {
    const known = this.widgets.get(pageIndex);
    if (known) return known;
    const hasSome = countWidgets(this.pdfium, this.file, pageIndex) > 0;
    const page = this.file.pages[pageIndex];
    const widgets = hasSome ? await settle(this.pdfium.native.getPageAnnoWidgets(this.file, page)) : [];
    this.widgets.set(pageIndex, widgets);
    return widgets;
  }

  async read(pageIndex: number): Promise<FormWidget[]> {
    const page = this.file.pages[pageIndex];
    const left = page.boxes?.crop.left ?? 0;
    // The engine measures down from the top of the page, while boxes measure up from the bottom.
    // With the crop box at 0, 0 and a height of 800, a widget at 50, 100 that is 200 wide and 20
    // high gets the box 50, 680, 250, 700.
    const top = (page.boxes?.crop.bottom ?? 0) + page.size.height;
    return (await this.onPage(pageIndex)).flatMap((widget): FormWidget[] => {
      const { field, rect, exportValue = 'Yes', fontSize, fontColor } = widget;
      const kind = kinds[field.type];
      if (!kind) return [];
      const [x, y] = [left + rect.origin.x, top - rect.origin.y];
      const has = (flag: Flag) => (field.flag & flag) !== 0;
      return [
        {
          fieldName: field.name,
          kind,
          box: [x, y - rect.size.height, x + rect.size.width, y],
          value: field.value,
          onValue: exportValue,
          options: 'options' in field ? field.options : [],
          isMultiline: has(Flag.TEXT_MULTIPLINE),
          isPassword: has(Flag.TEXT_PASSWORD),
          isMultiSelect: has(Flag.CHOICE_MULTL_SELECT),
          isReadOnly: has(Flag.READONLY),
          maxLength: 'maxLen' in field ? field.maxLen : undefined,
          fontSize,
          fontColor,
        },
      ];
    });
  }

  /** Gives the keys of the pages that look different now. */
  async set(settings: FieldSetting[]): Promise<number[]> {
    // If a field name is given twice, the last value counts.
    const values = new Map(settings.map(({ fieldName, value }) => [fieldName, value]));
    const changed = new Set<number>();
    for (const page of this.file.pages) {
      for (const widget of await this.onPage(page.index)) {
        const value = values.get(widget.field.name);
        const field = value === undefined ? undefined : withValue(widget, value);
        if (!field) continue;
        // A failure here is swallowed, so that one widget doesn't keep the others from being set.
        // Its page is reported all the same.
        await settle(this.pdfium.native.setFormFieldState(this.file, page, widget, field)).catch(() => undefined);
        if (field.type === Type.TEXTFIELD && !canEngineWrite(field.value)) {
          await showFieldText(this.pdfium, this.file, widget, field.value);
        }
        changed.add(keyOfPage(page));
      }
    }
    this.forget();
    return [...changed];
  }
}

/** Nothing where the field has no place for that value, or stands so already. */
function withValue({ field, exportValue = 'Yes' }: PdfWidgetAnnoObject, value: string): PdfWidgetAnnoField | undefined {
  switch (field.type) {
    case Type.TEXTFIELD:
      return { ...field, value };
    case Type.CHECKBOX: {
      // Whatever isn't one of these four means on. What gets stored is the widget's own export
      // value: "true" becomes "Yes" where that is the export value, and "No" becomes "Off".
      const isOn = !['Off', 'No', 'false', ''].includes(value);
      return { ...field, value: isOn ? exportValue : 'Off' };
    }
    case Type.RADIOBUTTON:
      // The others of the group go off by themselves.
      return value === exportValue ? { ...field, value } : undefined;
    case Type.COMBOBOX:
    case Type.LISTBOX: {
      // Several choices come as lines of one text and are compared with the labels: "A\nB" selects
      // the options A and B and deselects the rest.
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
