/** Phones can't render larger canvases. */
export const maxSidePixels = 4096;

/** Resolution of images embedded in PDF files. More than 4 pixels per point looks no better in print. */
export const pixelsPerPoint = (width: number, height: number) => Math.min(4, maxSidePixels / Math.max(width, height));

export type ImageType = 'image/png' | 'image/jpeg';

export interface Pixels {
  width: number;
  height: number;
  pixels: ArrayBuffer;
}

/** Puts the pixels on the given canvas, or on a new one. */
export function canvasOf({ pixels, width, height }: Pixels, canvas = document.createElement('canvas')) {
  canvas.width = width;
  canvas.height = height;
  canvas.getContext('2d')?.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  return canvas;
}

export function encodeCanvas(canvas: HTMLCanvasElement, type: ImageType): Promise<Blob> {
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture could not be written'))), type, 0.85),
  );
}
