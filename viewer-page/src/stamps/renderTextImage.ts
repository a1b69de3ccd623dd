import { textBlock } from '../annotations/textBlock';
import { canEngineWrite, textFont } from '../annotations/textLayout';
import { uprightMatrix } from '../annotations/upright';
import { childNamed, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { WrittenAnnotation } from '../engine/protocol';
import { encodeCanvas, pixelsPerPoint } from '../images';

/** Saved files contain only Western European characters as text. */
export const needsTextImage = (element: XfdfElement) => !canEngineWrite(textOf(childNamed(element, 'contents')));

/** Lowers the resolution until the device can create the canvas. The maximum size depends on its memory. */
export async function renderTextImage(element: XfdfElement): Promise<WrittenAnnotation['picture']> {
  const [left, bottom, right, top] = textBlock(element).box;
  for (let scale = pixelsPerPoint(right - left, top - bottom); ; scale /= 2) {
    try {
      return await renderAt(scale, element);
    } catch (error) {
      if (scale < 0.25) throw error;
    }
  }
}

async function renderAt(scale: number, element: XfdfElement): Promise<WrittenAnnotation['picture']> {
  const { box, rotation, width, height, border, fill, color, opacity, fontSize, ...block } = textBlock(element);
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.ceil((box[2] - box[0]) * scale));
  canvas.height = Math.max(1, Math.ceil((box[3] - box[1]) * scale));
  // If the font can't be loaded, the browser uses another one.
  await document.fonts.load(`16px ${textFont}`, textOf(childNamed(element, 'contents'))).catch(() => undefined);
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
  if (border > 0) {
    context.strokeStyle = color;
    context.lineWidth = border;
    context.strokeRect(border / 2, border / 2, width - border, height - border);
  }
  // Browsers round the widths of small characters.
  const magnified = 100 / fontSize;
  context.scale(1 / magnified, 1 / magnified);
  context.font = `100px ${textFont}`;
  context.fontKerning = 'none';
  context.fillStyle = color;
  context.textAlign = block.side;
  context.direction = block.isRightToLeft ? 'rtl' : 'ltr';
  for (const { text, y } of block.lines)
    context.fillText(text, block.x * magnified, y * magnified, block.maxLineWidth * magnified);
  // The text and its background are transparent together.
  context.globalCompositeOperation = 'destination-in';
  context.fillStyle = `rgb(0 0 0 / ${opacity})`;
  context.fillRect(0, 0, width * magnified, height * magnified);
  const picture = await encodeCanvas(canvas, 'image/png');
  return { bytes: await picture.arrayBuffer(), type: 'image/png' };
}
