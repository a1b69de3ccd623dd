import { encodeCanvas, type ImageType, maxSidePixels } from '../images';

/** An image in the form that PDFium accepts: upright, and PNG or JPEG. */
export interface EncodedImage {
  bytes: ArrayBuffer;
  type: ImageType;
  width: number;
  height: number;
}

const fileSignatures: number[][] = [
  [0x89, 0x50, 0x4e, 0x47],
  [0xff, 0xd8, 0xff],
  [0x47, 0x49, 0x46, 0x38],
  [0x42, 0x4d],
];

/** Checks the first bytes, because file names and MIME types may be wrong. */
export function isImage(bytes: ArrayBuffer): boolean {
  const head = new Uint8Array(bytes, 0, Math.min(16, bytes.byteLength));
  const text = String.fromCharCode(...head);
  const isWebp = text.startsWith('RIFF') && text.slice(8, 12) === 'WEBP';
  const isHeif = text.slice(4, 8) === 'ftyp' && /heic|heix|mif1|avif/.test(text.slice(8, 16));
  return isWebp || isHeif || fileSignatures.some((beginning) => beginning.every((byte, index) => head[index] === byte));
}

/**
 * Throws if the file isn't an image. Removes the MIME type, so that browsers never render a disguised SVG, which may be
 * endlessly complex.
 */
export async function toImageBlob(file: Blob): Promise<Blob> {
  if (!isImage(await file.slice(0, 16).arrayBuffer())) throw new Error('This is no picture');
  return new Blob([file]);
}

/** More than most cameras record. */
const maxPixels = 50_000_000;

/**
 * Throws if the browser would need seconds to render the image. Even a file of a few kilobytes can contain such an
 * image. Reads only the size and doesn't decode the rest.
 */
export async function checkImageSize(file: Blob) {
  const url = URL.createObjectURL(file);
  try {
    const image = new Image();
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = reject;
      image.src = url;
    });
    if (image.naturalWidth * image.naturalHeight > maxPixels) throw new Error('This picture is too large');
  } finally {
    URL.revokeObjectURL(url);
  }
}

async function decodeImage(file: Blob): Promise<{ image: CanvasImageSource; width: number; height: number }> {
  const url = URL.createObjectURL(await toImageBlob(file));
  try {
    // An image element applies the EXIF orientation.
    const image = new Image();
    image.src = url;
    await image.decode();
    return { image, width: image.naturalWidth, height: image.naturalHeight };
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** Scales the image down if needed. JPEG stays JPEG; other types become PNG to keep their transparency. */
export async function normalizeImage(picture: Blob, longest: number): Promise<EncodedImage> {
  const { image, width, height } = await decodeImage(picture);
  const scale = Math.min(1, longest / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  const head = new Uint8Array(await picture.slice(0, 3).arrayBuffer());
  const type: ImageType = head[0] === 0xff && head[1] === 0xd8 ? 'image/jpeg' : 'image/png';
  const encoded = await encodeCanvas(canvas, type);
  return { bytes: await encoded.arrayBuffer(), type, width: canvas.width, height: canvas.height };
}

export const toPageImage = (bytes: ArrayBuffer) => normalizeImage(new Blob([bytes]), maxSidePixels);
