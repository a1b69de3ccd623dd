import { boxOf } from '../annotations/geometry';
import { styleOf } from '../annotations/markStyle';
import { lineOffsets, textFont, wrapText } from '../annotations/textLayout';
import { rotationOf, uprightMatrix, uprightSize } from '../annotations/upright';
import { childNamed, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { WrittenAnnotation } from '../engine/protocol';
import { encodeCanvas } from '../pictures';

const pixelsPerPoint = 4;
/** The engine writes the letters of Western Europe and silently leaves out all others. */
const writable =
  /^[\n\r\t\u0020-\u007e\u00a0-\u00ff\u20ac\u201a-\u201e\u2026\u2020\u2021\u2030\u2039\u203a\u2018-\u201d\u2022\u2013\u2014\u2122\u0152\u0153\u0160\u0161\u0178\u017d\u017e]*$/;

export const needsPicture = (element: XfdfElement) =>
  !writable.test(textOf(childNamed(element, 'contents')).normalize('NFC'));

export async function textPicture(element: XfdfElement): Promise<WrittenAnnotation['picture']> {
  const box = boxOf(element);
  const rotation = rotationOf(element);
  const { color, width: fontSize } = styleOf(element);
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil((box[2] - box[0]) * pixelsPerPoint);
  canvas.height = Math.ceil((box[3] - box[1]) * pixelsPerPoint);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The text could not be drawn');
  // The picture begins at the upper left corner of the box and grows downwards.
  context.scale(pixelsPerPoint, pixelsPerPoint);
  context.transform(1, 0, 0, -1, -box[0], box[3]);
  context.transform(...uprightMatrix(box, rotation));
  context.font = `${fontSize}px ${textFont}`;
  context.fillStyle = color;
  const { step, first } = lineOffsets(fontSize);
  const { width } = uprightSize(box, rotation);
  wrapText(textOf(childNamed(element, 'contents')), width, fontSize).forEach((line, index) => {
    context.fillText(line, 0, first + index * step);
  });
  const picture = await encodeCanvas(canvas, 'image/png');
  return { bytes: await picture.arrayBuffer(), type: 'image/png' };
}
