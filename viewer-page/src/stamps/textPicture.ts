/*
 * Draws the text of an annotation into a PNG, for texts that needsPicture singles out. The canvas
 * covers the annotation's box, and two transforms let the lines be drawn as if the text were
 * upright.
 */
import { boxOf } from '../annotations/geometry';
import { styleOf } from '../annotations/markStyle';
import { canEngineWrite, lineOffsets, readsFromRight, textFont, wrapText } from '../annotations/textLayout';
import { rotationOf, uprightMatrix, uprightSize } from '../annotations/upright';
import { childNamed, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { WrittenAnnotation } from '../engine/protocol';
import { encodeCanvas } from '../pictures';

const pixelsPerPoint = 4;

/** Letters that the engine lacks, and turned texts, which it can't write either. */
export const needsPicture = (element: XfdfElement) =>
  rotationOf(element) !== 0 || !canEngineWrite(textOf(childNamed(element, 'contents')));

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
  // For the box [50, 100, 150, 120], this maps the corner (50, 120) to (0, 0) and (150, 100) to
  // (100, 20). It must precede the upright matrix, because the transform added last is applied to
  // the drawn coordinates first.
  context.transform(1, 0, 0, -1, -box[0], box[3]);
  context.transform(...uprightMatrix(box, rotation));
  context.font = `${fontSize}px ${textFont}`;
  context.fillStyle = color;
  const { step, first } = lineOffsets(fontSize);
  const { width } = uprightSize(box, rotation);
  const words = textOf(childNamed(element, 'contents'));
  const isFromRight = readsFromRight(words);
  context.direction = isFromRight ? 'rtl' : 'ltr';
  wrapText(words, width, fontSize).forEach((line, index) => {
    // The default alignment is "start", which is the right end in a right-to-left context, so such
    // lines are anchored at the full width.
    context.fillText(line, isFromRight ? width : 0, first + index * step);
  });
  const picture = await encodeCanvas(canvas, 'image/png');
  return { bytes: await picture.arrayBuffer(), type: 'image/png' };
}
