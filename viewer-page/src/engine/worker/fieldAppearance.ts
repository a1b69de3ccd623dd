import { PDF_FORM_FIELD_FLAG as Flag, type PdfDocumentObject, type PdfWidgetAnnoObject } from '@embedpdf/models';
import { lineOffsets, textFont, wrapText } from '../../annotations/textLayout';
import { pixelsPerPoint } from '../../images';
import { firstObject, type PdfObject, setAppearance } from './appearance';
import { type Pdfium, withAnnotationNamed, withPage } from './pdfium';

const padding = 2;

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
    context.fillText(line, padding, top + first + index * step, isMultiline ? width - 2 * padding : undefined);
  });
  return context.getImageData(0, 0, canvas.width, canvas.height);
}

/** Avoids blobs, which Safari can't read in this worker. */
async function deflate(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const compressed = new Response(bytes).body?.pipeThrough(new CompressionStream('deflate'));
  return new Uint8Array(await new Response(compressed).arrayBuffer());
}

/** Returns the image as the objects of a PDF file. The second one is its transparency. */
async function imageObjects({ data, width, height }: ImageData): Promise<PdfObject[]> {
  const colors = new Uint8Array(width * height * 3);
  const opacities = new Uint8Array(width * height);
  for (let pixel = 0; pixel < opacities.length; pixel++) {
    colors.set(data.subarray(pixel * 4, pixel * 4 + 3), pixel * 3);
    opacities[pixel] = data[pixel * 4 + 3];
  }
  const image = `/Type/XObject/Subtype/Image/Width ${width}/Height ${height}/BitsPerComponent 8/Filter/FlateDecode`;
  return [
    [`${image}/ColorSpace/DeviceRGB/SMask ${firstObject + 1} 0 R`, await deflate(colors)],
    [`${image}/ColorSpace/DeviceGray`, await deflate(opacities)],
  ];
}

/** Replaces PDFium's appearance, which would lack characters. The field value doesn't change. */
export async function replaceFieldAppearance(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  widget: PdfWidgetAnnoObject,
  value: string,
) {
  const image = await imageObjects(drawField(widget, value));
  withPage(pdfium, file, widget.pageIndex, ({ pagePtr }) => {
    // Images are 1 by 1. Appearances are stretched to their annotation.
    withAnnotationNamed(pdfium, pagePtr, widget.id, (annotation) => setAppearance(pdfium, annotation, [1, 1], image));
  });
}
