/** Returns the position after the header that states the size of a JPEG image. */
function findJpegFrame(bytes: DataView): number {
  for (let at = 2; at + 9 <= bytes.byteLength; at += 2 + bytes.getUint16(at + 2)) {
    // Markers can begin with any number of these.
    while (bytes.getUint8(at + 1) === 0xff && at + 10 <= bytes.byteLength) at += 1;
    const marker = bytes.getUint8(at + 1);
    // C4, C8 and CC are tables.
    if (marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)) return at + 5;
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
