/** TEM, RST0 to RST7 and SOI. All other markers are followed by the length of their segment. */
const isBareMarker = (marker: number) => marker === 0x01 || (marker >= 0xd0 && marker <= 0xd8);

/** Returns the position after the header that states the size of a JPEG image. */
function findJpegFrame(bytes: DataView): number {
  let at = 2;
  while (at + 9 <= bytes.byteLength) {
    const marker = bytes.getUint8(at + 1);
    // Like decoders, skip anything between two segments. A marker can begin with any number of FF bytes.
    if (bytes.getUint8(at) !== 0xff || marker === 0xff || marker === 0) at += 1;
    // C4, C8 and CC are tables.
    else if (marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)) return at + 5;
    else at += isBareMarker(marker) ? 2 : 2 + bytes.getUint16(at + 2);
  }
  return -1;
}

/**
 * Returns the number of pixels in a PNG or JPEG file, or undefined if the file doesn't say it. Like browsers, looks at
 * the content instead of the MIME type.
 */
export function countPixels(bytes: Uint8Array): number | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (bytes[0] === 0x89 && bytes.length >= 24) return view.getUint32(16) * view.getUint32(20);
  const frame = bytes[0] === 0xff ? findJpegFrame(view) : -1;
  return frame < 0 ? undefined : view.getUint16(frame) * view.getUint16(frame + 2);
}
