/*
 * Collects the scripts that form fields carry for calculation and formatting, and passes them to
 * the parsers of `./calculation`. One form environment spans the walk through all pages, because
 * names and scripts are both read through its form handle. The results are keyed by field name, so
 * widgets that share a name share an entry.
 */
import { PDF_ANNOT_AACTION_EVENT as Event, PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { type Calculation, type DecimalSeparator, readCalculation, readDecimalSeparator } from './calculation';
import { forEachAnnotation, type Pdfium, readWideText, withFormEnvironment } from './pdfium';

/** Reads what fields calculate from others, and the decimal separators of their numbers, both by field name. */
export function readFieldScripts(pdfium: Pdfium, file: PdfDocumentObject) {
  const { raw } = pdfium;
  const calculations = new Map<string, Calculation>();
  const separators = new Map<string, DecimalSeparator>();
  withFormEnvironment(pdfium, file, (form) => {
    const readScript = (annotation: number, event: Event) =>
      readWideText(pdfium, (text, size) =>
        raw.FPDFAnnot_GetFormAdditionalActionJavaScript(form, annotation, event, text, size),
      );
    for (const { index } of file.pages) {
      forEachAnnotation(pdfium, file, index, (annotation) => {
        if (raw.FPDFAnnot_GetSubtype(annotation) !== PdfAnnotationSubtype.WIDGET) return;
        const name = readWideText(pdfium, (text, size) => raw.FPDFAnnot_GetFormFieldName(form, annotation, text, size));
        const calculation = readCalculation(readScript(annotation, Event.CALCULATE));
        // A widget without a calculation leaves the map alone, so it can't erase what another
        // widget of the same name has stated.
        if (calculation) calculations.set(name, calculation);
        separators.set(name, readDecimalSeparator(readScript(annotation, Event.FORMAT)));
      });
    }
  });
  return { calculations, separators };
}
