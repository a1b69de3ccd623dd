/** Phones can't render larger canvases. */
export const maxSidePixels = 4096;

/** Resolution of images embedded in PDF files. More than 4 pixels per point looks no better in print. */
export const pixelsPerPoint = (width: number, height: number) => Math.min(4, maxSidePixels / Math.max(width, height));

export type ImageType = 'image/png' | 'image/jpeg';

/** Moves the bitmap to the given canvas, or to a new one. This doesn't copy it, so it works only once. */
export function canvasOf(bitmap: ImageBitmap, canvas = document.createElement('canvas')) {
  canvas.width = bitmap.width;
  canvas.height = bitmap.height;
  canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(bitmap);
  return canvas;
}

export function encodeCanvas(canvas: HTMLCanvasElement, type: ImageType): Promise<Blob> {
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture could not be written'))), type, 0.85),
  );
}
