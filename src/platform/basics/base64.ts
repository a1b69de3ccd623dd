// `String.fromCharCode` with more arguments overflows the stack of some JavaScript engines.
const CHARACTERS_AT_ONCE = 8192;

export function toBase64(bytes: Uint8Array): string {
  let characters = '';
  for (let start = 0; start < bytes.length; start += CHARACTERS_AT_ONCE) {
    // `subarray` makes a view without copying and stops at the end of the bytes: 10000 bytes give
    // pieces of 8192 and 1808.
    characters += String.fromCharCode(...bytes.subarray(start, start + CHARACTERS_AT_ONCE));
  }
  // Each character stands for one byte, 0 to 255, the only range that `btoa` accepts.
  return btoa(characters);
}

/**
 * The method is typed as optional because not every engine has it; `fromBase64` then decodes by
 * hand.
 */
const reader: { fromBase64?(text: string): Uint8Array<ArrayBuffer> } = Uint8Array as object;

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  if (reader.fromBase64) return reader.fromBase64(text);
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let index = 0; index < characters.length; index += 1) bytes[index] = characters.charCodeAt(index);
  return bytes;
}
