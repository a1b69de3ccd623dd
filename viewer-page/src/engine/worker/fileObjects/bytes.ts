/** A function call can only have so many arguments. */
const maxArguments = 8192;

/** One character per byte. `binaryStringToBytes` reverses it. */
export function bytesToBinaryString(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += maxArguments) {
    // For example, 20000 bytes take three calls with 8192, 8192 and 3616 arguments, as `subarray`
    // stops at the end.
    text += String.fromCharCode.apply(null, bytes.subarray(at, at + maxArguments) as unknown as number[]);
  }
  return text;
}

export function binaryStringToBytes(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  // Each character must have a code up to 255, since a byte keeps only the lowest eight bits.
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
}

export function concatBytes(pieces: Uint8Array[]): Uint8Array<ArrayBuffer> {
  // Adding up the sizes first means one allocation; no pieces give an empty array.
  const whole = new Uint8Array(pieces.reduce((size, piece) => size + piece.length, 0));
  let offset = 0;
  for (const piece of pieces) {
    whole.set(piece, offset);
    offset += piece.length;
  }
  return whole;
}
