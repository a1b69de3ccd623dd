interface ImageBox {
  /** The image is scaled down to fit into this size. It keeps its aspect ratio and is never enlarged. */
  maxWidth: number;
  maxHeight: number;
  /** Replaces both for upright images, whose height is then unlimited: long screenshots would become unreadable. */
  maxUprightWidth?: number;
}

interface ResizeOptions extends ImageBox {
  uri: string;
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
export function fittingScale(picture: { width: number; height: number }, box: ImageBox) {
  if (box.maxUprightWidth && picture.height > picture.width) return Math.min(1, box.maxUprightWidth / picture.width);
  return Math.min(1, box.maxWidth / picture.width, box.maxHeight / picture.height);
}
