import {
  PDF_FORM_FIELD_FLAG as Flag,
  PDF_FORM_FIELD_TYPE,
  type PdfDocumentObject,
  type PdfWidgetAnnoField,
  type PdfWidgetAnnoObject,
} from '@embedpdf/models';
import { lineOffsets, textFont, wrapText } from '../../annotations/textLayout';
import { pixelsPerPoint } from '../../images';
import { firstObject, type PdfObject, setAppearance } from './appearance';
import {
  type Pdfium,
  readFilled,
  readFullText,
  readWideText,
  withAnnotationNamed,
  withPage,
  withWideText,
} from './pdfium';

const padding = 2;

/** True if the field has a cell for each character. */
export const isComb = ({ type, flag }: Pick<PdfWidgetAnnoField, 'type' | 'flag'>) =>
  type === PDF_FORM_FIELD_TYPE.TEXTFIELD && (flag & Flag.TEXT_COMB) !== 0;

/**
 * Lets PDFium draw the field as if it had another value. Returns the content of the new appearance stream. The value
 * itself stays.
 */
export function drawAs(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  { pageIndex, id, field }: PdfWidgetAnnoObject,
  text: string,
) {
  const { raw } = pdfium;
  const withField = <T>(use: (form: number, annotation: number) => T) =>
    withPage(pdfium, file, pageIndex, (page) =>
      page.withFormHandle((form) =>
        withAnnotationNamed(pdfium, page.pagePtr, id, (annotation) => use(form, annotation)),
      ),
    );
  const setValue = (form: number, annotation: number, value: string) =>
    withWideText(pdfium, value, (words) => raw.EPDFAnnot_SetFormFieldValue(form, annotation, words));
  const value = withField((form, annotation) => {
    const before = readFullText(pdfium, (words, size) =>
      raw.EPDFAnnot_GetFormFieldRawValue(form, annotation, words, size),
    );
    setValue(form, annotation, text);
    raw.FPDFAnnot_SetAP(annotation, 0, 0);
    // This would leave out the lines between the cells.
    if (!isComb(field)) raw.EPDFAnnot_GenerateFormFieldAP(annotation);
    return before;
  });
  // PDFium draws all fields without an appearance when it loads the page. That includes those that it couldn't draw above
  // because the form lacks fonts.
  return withField((form, annotation) => {
    setValue(form, annotation, value ?? '');
    return readWideText(pdfium, (content, size) => raw.FPDFAnnot_GetAP(annotation, 0, content, size));
  });
}

interface FieldLayout {
  /** Clockwise, in radians. The file can rotate a field against its page. */
  angle: number;
  alignment: CanvasTextAlign;
  fontSize: number;
  /** Left edges of the cells, if the field has one for each character, and the right edge of the last one. */
  cellEdges: number[];
  /** A border that has only a color is one point wide. */
  hasBorderWidth: boolean;
}

const alignments: CanvasTextAlign[] = ['left', 'center', 'right'];

/** Reads the layout from a sample that PDFium draws, because a field can inherit most of it. */
function readLayout(pdfium: Pdfium, file: PdfDocumentObject, widget: PdfWidgetAnnoObject): FieldLayout {
  const { raw } = pdfium;
  const sample = drawAs(pdfium, file, widget, 'xx') ?? '';
  const [x = 0, cellWidth] = Array.from(sample.matchAll(/(\S+) \S+ Td/g), ([, left]) => Number(left));
  const fontSize = Number(/(\S+) Tf/.exec(sample)?.[1]) || widget.fontSize;
  const layout = withPage(pdfium, file, widget.pageIndex, ({ pagePtr }) =>
    withAnnotationNamed(pdfium, pagePtr, widget.id, (annotation) => {
      const [cosine = 1, sine = 0] = readFilled(pdfium, 6, (matrix) =>
        raw.EPDFAnnot_GetAPMatrix(annotation, 0, matrix),
      );
      const hasBorderWidth = ['BS', 'Border'].some((key) => raw.FPDFAnnot_HasKey(annotation, key));
      return { angle: -Math.atan2(sine, cosine), hasBorderWidth };
    }),
  );
  const { angle, hasBorderWidth } = layout ?? { angle: 0, hasBorderWidth: true };
  const { width } = sizeOf(widget, angle);
  const cellCount = cellWidth ? Math.round(width / cellWidth) : -1;
  const cellEdges = Array.from(
    { length: cellCount + 1 },
    (_, at) => width / 2 + (at - cellCount / 2) * (cellWidth ?? 0),
  );
  const alignment = alignments[Math.round((2 * x) / (width - fontSize))] ?? 'left';
  return { angle, hasBorderWidth, fontSize, cellEdges, alignment };
}

interface Size {
  width: number;
  height: number;
}

/** Returns the size of the field as its text sees it. */
function sizeOf({ rect: { size } }: PdfWidgetAnnoObject, angle: number): Size {
  const isUpright = Math.abs(Math.cos(angle)) > 0.5;
  return isUpright ? size : { width: size.height, height: size.width };
}

function drawBackground(
  context: OffscreenCanvasRenderingContext2D,
  widget: PdfWidgetAnnoObject,
  { width, height }: Size,
  { hasBorderWidth, cellEdges }: FieldLayout,
) {
  if (widget.color?.startsWith('#')) {
    context.fillStyle = widget.color;
    context.fillRect(0, 0, width, height);
  }
  const border = widget.strokeColor?.startsWith('#') ? (hasBorderWidth ? (widget.strokeWidth ?? 1) : 1) : 0;
  if (border > 0) {
    context.strokeStyle = widget.strokeColor ?? '';
    context.lineWidth = border;
    context.strokeRect(border / 2, border / 2, width - border, height - border);
    for (const x of cellEdges.slice(1, -1)) context.strokeRect(x, 0, 0, height);
  }
}

function drawValue(
  context: OffscreenCanvasRenderingContext2D,
  widget: PdfWidgetAnnoObject,
  value: string,
  { width, height }: Size,
  { alignment, cellEdges, fontSize: statedSize }: FieldLayout,
) {
  const room = width - 2 * padding;
  const isMultiline = (widget.field.flag & Flag.TEXT_MULTIPLINE) !== 0;
  const setFont = (points: number) => {
    context.font = `${points}px ${textFont}`;
    return points;
  };
  let fontSize = setFont(statedSize);
  const hasCells = cellEdges.length > 0;
  const isFlexible = !widget.fontSize && !isMultiline && !hasCells;
  // Without a font size in the file, a single line shrinks until it fits.
  if (isFlexible) fontSize = setFont(fontSize * Math.min(1, room / context.measureText(value).width));
  const { step, first } = lineOffsets(fontSize);
  const baseline = first + (isMultiline ? padding : (height - step) / 2);
  context.fillStyle = widget.fontColor;
  context.textAlign = hasCells ? 'center' : alignment;
  if (hasCells) {
    for (const [index, character] of Array.from(value.normalize('NFC')).entries()) {
      context.fillText(character, (cellEdges[index] + cellEdges[index + 1]) / 2, baseline);
    }
    return;
  }
  const x = padding + (room * alignments.indexOf(alignment)) / 2;
  const lines = isMultiline ? wrapText(value, room, fontSize) : [value];
  for (const [index, line] of lines.entries()) {
    context.fillText(line, x, baseline + index * step, isMultiline ? room : undefined);
  }
}

/** Renders the field as PDFium would, but with all characters that the device has fonts for. */
function drawField(widget: PdfWidgetAnnoObject, value: string, layout: FieldLayout): ImageData {
  const { width, height } = widget.rect.size;
  const scale = pixelsPerPoint(width, height);
  const canvas = new OffscreenCanvas(Math.ceil(width * scale), Math.ceil(height * scale));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The field could not be drawn');
  const size = sizeOf(widget, layout.angle);
  context.scale(scale, scale);
  context.translate(width / 2, height / 2);
  context.rotate(layout.angle);
  context.translate(-size.width / 2, -size.height / 2);
  drawBackground(context, widget, size, layout);
  drawValue(context, widget, value, size, layout);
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
  const image = await imageObjects(drawField(widget, value, readLayout(pdfium, file, widget)));
  withPage(pdfium, file, widget.pageIndex, ({ pagePtr }) => {
    // Images are 1 by 1. Appearances are stretched to their annotation.
    withAnnotationNamed(pdfium, pagePtr, widget.id, (annotation) => setAppearance(pdfium, annotation, [1, 1], image));
  });
}
