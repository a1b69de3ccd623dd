interface ResizeOptions {
  uri: string;
  /** The image is scaled down to fit into this size. It keeps its aspect ratio and is never enlarged. */
  maxWidth: number;
  maxHeight: number;
  format: 'png' | 'jpeg';
  /** 0 to 100. */
  quality: number;
}

interface ResizedImage {
  uri: string;
  size: number;
}

export type ResizeImage = (options: ResizeOptions) => Promise<ResizedImage>;

/** Replaces the decoder's error message, which users wouldn't understand. */
export function failToRead(): never {
  throw new Error("The picture can't be read.");
}

/** Returns the scale that fits the image into the box, at most 1. */
export function fittingScale(picture: { width: number; height: number }, box: { maxWidth: number; maxHeight: number }) {
  return Math.min(1, box.maxWidth / picture.width, box.maxHeight / picture.height);
}
