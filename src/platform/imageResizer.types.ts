interface ResizeOptions {
  uri: string;
  /** The picture is fitted into this box, its proportions kept, and never enlarged. */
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

/** In place of the decoder's own words, which are nothing for people. */
export function failToRead(): never {
  throw new Error("The picture can't be read.");
}

/** The factor that fits a picture into a box without ever enlarging it. */
export function fittingScale(picture: { width: number; height: number }, box: { maxWidth: number; maxHeight: number }) {
  return Math.min(1, box.maxWidth / picture.width, box.maxHeight / picture.height);
}
