/*
 * Copies a drawing's raw pixels onto a new canvas of the same size, and encodes a canvas as a PNG
 * or JPEG blob.
 */
import type { Drawing } from './engine/protocol';

export type PictureType = 'image/png' | 'image/jpeg';

export function canvasOf({ pixels, width, height }: Drawing): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  canvas.getContext('2d')?.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  return canvas;
}

export function encodeCanvas(canvas: HTMLCanvasElement, type: PictureType): Promise<Blob> {
  // The quality 0.85 affects only JPEG, since PNG is lossless.
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture could not be written'))), type, 0.85),
  );
}
