/*
 * Compares the colours in an annotation's properties with those its appearance really uses, and
 * replaces the ones that don't occur there. `drawnColors` walks the page objects and sorts their
 * colours into strokes, fills and text; `seen` then decides between the stated and the drawn
 * colour. The properties object is changed in place.
 */
import { type PdfAnnotationObject, PdfAnnotationSubtype } from '@embedpdf/models';
import { PageObjectType, type Pdfium, withMemory } from '../pdfium';

const withoutPen = [PdfAnnotationSubtype.STAMP, PdfAnnotationSubtype.TEXT];

/** Returns the colours in the annotation's appearance stream, including nested form XObjects. */
function drawnColors(pdfium: Pdfium, annotation: number) {
  const { raw } = pdfium;
  const lines: string[] = [];
  const areas: string[] = [];
  const letters: string[] = [];
  // Four 32-bit integers for red, green, blue and alpha. The draw mode of a path uses the first
  // two as well.
  withMemory(pdfium, 16, (pointer) => {
    const pointers = [0, 4, 8, 12].map((offset) => pointer + offset) as [number, number, number, number];
    const numberAt = (at: number) => raw.pdfium.getValue(at, 'i32') as number;
    // Leaves out alpha and pads each part to two digits: 255, 128, 0 becomes `#ff8000`.
    const color = () =>
      `#${pointers
        .slice(0, 3)
        .map((at) => numberAt(at).toString(16).padStart(2, '0'))
        .join('')}`;
    const visit = (object: number) => {
      const type = raw.FPDFPageObj_GetType(object);
      // Descends only into forms, in drawing order. The order matters because `seen` falls back to
      // the first colour found.
      for (let at = 0; type === PageObjectType.form && at < raw.FPDFFormObj_CountObjects(object); at++) {
        visit(raw.FPDFFormObj_GetObject(object, at));
      }
      if (type === PageObjectType.text && raw.FPDFPageObj_GetFillColor(object, ...pointers)) letters.push(color());
      if (type !== PageObjectType.path || !raw.FPDFPath_GetDrawMode(object, pointers[0], pointers[1])) return;
      // Both values must be read before `color` is used, as fetching a colour overwrites the same
      // memory.
      const [isFilled, isStroked] = [numberAt(pointers[0]), numberAt(pointers[1])];
      if (isStroked && raw.FPDFPageObj_GetStrokeColor(object, ...pointers)) lines.push(color());
      if (isFilled && raw.FPDFPageObj_GetFillColor(object, ...pointers)) areas.push(color());
    };
    for (let at = 0; at < raw.FPDFAnnot_GetObjectCount(annotation); at++)
      visit(raw.FPDFAnnot_GetObject(annotation, at));
  });
  return { lines, areas, letters };
}

/**
 * Drawn colours are in lower case, so `#FF0000` matches `#ff0000` and is returned as it was. If
 * only `#00ff00` was drawn, that is returned; if nothing was drawn, the stated colour stays.
 */
const seen = (told: string, drawn: string[]) =>
  told === 'transparent' || drawn.includes(told.toLowerCase()) ? told : (drawn[0] ?? told);

/**
 * PDFium renders CMYK colours correctly, but returns wrong values for them. Uses the colours of the appearance instead.
 */
export function applyAppearanceColors(pdfium: Pdfium, annotation: number, properties: PdfAnnotationObject) {
  if (withoutPen.includes(properties.type)) return;
  const { lines, areas, letters } = drawnColors(pdfium, annotation);
  const { strokeColor, color, fontColor } = properties as { strokeColor?: string; color?: string; fontColor?: string };
  if (fontColor) Object.assign(properties, { fontColor: seen(fontColor, letters) });
  // Strokes come first, so the colour of a filled path is the fallback only if nothing was
  // stroked.
  if (strokeColor) Object.assign(properties, { strokeColor: seen(strokeColor, [...lines, ...areas]) });
  if (color) Object.assign(properties, { color: seen(color, areas) });
}
