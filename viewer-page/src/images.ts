/** Phones can't draw on larger canvases. */
export const maxSidePixels = 4096;

/** For what is drawn as an image in a file. Finer ones look no better in print. */
export const pixelsPerPoint = (width: number, height: number) => Math.min(4, maxSidePixels / Math.max(width, height));

export type ImageType = 'image/png' | 'image/jpeg';

export interface Pixels {
  width: number;
  height: number;
  pixels: ArrayBuffer;
}

/** The drawing on a canvas: a new one, or one that is in its place already. */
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
