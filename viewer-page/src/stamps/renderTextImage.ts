import { boxOf } from '../annotations/geometry';
import { backgroundOf, textBlock } from '../annotations/textBlock';
import { canEngineWrite, textFont } from '../annotations/textLayout';
import { rotationOf, uprightMatrix } from '../annotations/upright';
import { childNamed, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { WrittenAnnotation } from '../engine/protocol';
import { encodeCanvas, pixelsPerPoint } from '../images';

/** PDFium can't write rotated text, or characters that its fonts lack. */
export const needsTextImage = (element: XfdfElement) =>
  rotationOf(element) !== 0 || !canEngineWrite(textOf(childNamed(element, 'contents')));

/** Lowers the resolution until the device can create the canvas. The maximum size depends on its memory. */
export async function renderTextImage(element: XfdfElement): Promise<WrittenAnnotation['picture']> {
  const [left, bottom, right, top] = boxOf(element);
  for (let scale = pixelsPerPoint(right - left, top - bottom); ; scale /= 2) {
    try {
      return await renderAt(scale, element);
    } catch (error) {
      if (scale < 0.25) throw error;
    }
  }
}

async function renderAt(scale: number, element: XfdfElement): Promise<WrittenAnnotation['picture']> {
  const box = boxOf(element);
  const rotation = rotationOf(element);
  const { width, height, color, fontSize, isRightToLeft, side, x, lines } = textBlock(element, box);
  const { line, fill } = backgroundOf(element);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.ceil((box[2] - box[0]) * scale));
  canvas.height = Math.max(1, Math.ceil((box[3] - box[1]) * scale));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The text could not be drawn');
  // Map page coordinates to the canvas, which starts at the upper left corner of the box.
  context.scale(scale, scale);
  context.transform(1, 0, 0, -1, -box[0], box[3]);
  context.transform(...uprightMatrix(box, rotation));
  if (fill) {
    context.fillStyle = fill;
    context.fillRect(0, 0, width, height);
  }
  if (line > 0) {
    context.strokeStyle = color;
    context.lineWidth = line;
    context.strokeRect(line / 2, line / 2, width - line, height - line);
  }
  context.font = `${fontSize}px ${textFont}`;
  context.fillStyle = color;
  context.textAlign = side;
  context.direction = isRightToLeft ? 'rtl' : 'ltr';
  for (const { text, y } of lines) context.fillText(text, x, y);
  const picture = await encodeCanvas(canvas, 'image/png');
  return { bytes: await picture.arrayBuffer(), type: 'image/png' };
}
