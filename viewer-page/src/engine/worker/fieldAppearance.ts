import { PDF_FORM_FIELD_FLAG as Flag, type PdfDocumentObject, type PdfWidgetAnnoObject } from '@embedpdf/models';
import { lineOffsets, textFont, wrapText } from '../../annotations/textLayout';
import { pixelsPerPoint } from '../../images';
import { concatBytes } from './fileObjects/bytes';
import { heap, type Pdfium, withAnnotationNamed, withMemory, withPage } from './pdfium';

const padding = 2;
const wrapperName = 'EPDFWRAP';

/** Renders the field as PDFium would, but with all characters that the device has fonts for. */
function drawField(widget: PdfWidgetAnnoObject, value: string): ImageData {
  const { width, height } = widget.rect.size;
  const scale = pixelsPerPoint(width, height);
  const canvas = new OffscreenCanvas(Math.ceil(width * scale), Math.ceil(height * scale));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The field could not be drawn');
  context.scale(scale, scale);
  if (widget.color?.startsWith('#')) {
    context.fillStyle = widget.color;
    context.fillRect(0, 0, width, height);
  }
  const border = widget.strokeColor?.startsWith('#') ? (widget.strokeWidth ?? 1) : 0;
  if (border > 0) {
    context.strokeStyle = widget.strokeColor ?? '';
    context.lineWidth = border;
    context.strokeRect(border / 2, border / 2, width - border, height - border);
  }
  const isMultiline = (widget.field.flag & Flag.TEXT_MULTIPLINE) !== 0;
  const fontSize = widget.fontSize || Math.min(12, height * 0.7);
  const { step, first } = lineOffsets(fontSize);
  const lines = isMultiline ? wrapText(value, width - 2 * padding, fontSize) : [value];
  const top = isMultiline ? padding : (height - step) / 2;
  context.font = `${fontSize}px ${textFont}`;
  context.fillStyle = widget.fontColor;
  lines.forEach((line, index) => {
    context.fillText(line, padding, top + first + index * step);
  });
  return context.getImageData(0, 0, canvas.width, canvas.height);
}

/** Avoids blobs, which Safari can't read in this worker. */
async function deflate(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const compressed = new Response(bytes).body?.pipeThrough(new CompressionStream('deflate'));
  return new Uint8Array(await new Response(compressed).arrayBuffer());
}

/**
 * Returns a PDF file with one page that shows the image. PDFium turns that page into an appearance stream, but keeps no
 * resource names except its own wrapper's, so the image uses that name. PDFium then draws the page twice, one inside
 * the other. With a page size of 1 by 1, that changes nothing, and appearances are stretched to their field anyway.
 */
async function imageAsPdf({ data, width, height }: ImageData): Promise<Uint8Array> {
  const encoder = new TextEncoder();
  const colors = new Uint8Array(width * height * 3);
  const opacities = new Uint8Array(width * height);
  for (let pixel = 0; pixel < opacities.length; pixel++) {
    colors.set(data.subarray(pixel * 4, pixel * 4 + 3), pixel * 3);
    opacities[pixel] = data[pixel * 4 + 3];
  }
  const image = `/Type/XObject/Subtype/Image/Width ${width}/Height ${height}/BitsPerComponent 8/Filter/FlateDecode`;
  const content = encoder.encode(`/${wrapperName} Do`);
  const objects: [string, Uint8Array?][] = [
    ['/Type/Catalog/Pages 2 0 R'],
    ['/Type/Pages/Kids[3 0 R]/Count 1'],
    [`/Type/Page/Parent 2 0 R/MediaBox[0 0 1 1]/Contents 4 0 R/Resources<</XObject<</${wrapperName} 5 0 R>>>>`],
    ['', content],
    [`${image}/ColorSpace/DeviceRGB/SMask 6 0 R`, await deflate(colors)],
    [`${image}/ColorSpace/DeviceGray`, await deflate(opacities)],
  ];
  const parts: Uint8Array[] = [encoder.encode('%PDF-1.7\n')];
  objects.forEach(([dictionary, stream], index) => {
    const length = stream ? `/Length ${stream.length}` : '';
    parts.push(encoder.encode(`${index + 1} 0 obj<<${dictionary}${length}>>`));
    if (stream) parts.push(encoder.encode('stream\n'), stream, encoder.encode('\nendstream'));
    parts.push(encoder.encode('\nendobj\n'));
  });
  // PDFium rebuilds the missing cross-reference table.
  parts.push(encoder.encode('trailer<</Root 1 0 R/Size 7>>\n%%EOF'));
  return concatBytes(parts);
}

/** Replaces PDFium's appearance, which would lack characters. The field value doesn't change. */
export async function replaceFieldAppearance(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  widget: PdfWidgetAnnoObject,
  value: string,
) {
  const { raw } = pdfium;
  const sheet = await imageAsPdf(drawField(widget, value));
  withMemory(pdfium, sheet.length, (pointer) => {
    heap(pdfium).set(sheet, pointer);
    const document = raw.FPDF_LoadMemDocument(pointer, sheet.length, '');
    withPage(pdfium, file, widget.pageIndex, ({ pagePtr }) => {
      withAnnotationNamed(pdfium, pagePtr, widget.id, (annotation) =>
        raw.EPDFAnnot_SetAppearanceFromPage(annotation, document, 0),
      );
    });
    raw.FPDF_CloseDocument(document);
  });
}
