const latin = new TextDecoder('latin1');

/** Changes one letter, so that no other byte of the file moves. */
function rename(bytes: Uint8Array, from: RegExp, firstLetter: string) {
  for (const { index, 0: text } of latin.decode(bytes).matchAll(from)) {
    bytes[index + text.lastIndexOf('/') + 1] = firstLetter.charCodeAt(0);
  }
}

/**
 * PDFium writes metadata without encryption, but decrypts it when it reads the file, which leaves noise. Returns a copy
 * of an encrypted file in which its type has another name, so that PDFium treats it like any other stream. Returns
 * undefined if the file doesn't need that.
 */
export function withHiddenMetadataType(bytes: ArrayBuffer): ArrayBuffer | undefined {
  const text = latin.decode(bytes);
  // PDFium handles files correctly that encrypt all but their metadata.
  if (!/\/Type\s*\/Metadata\b/.test(text) || /\/EncryptMetadata\s+false\b/.test(text)) return undefined;
  const copy = bytes.slice();
  rename(new Uint8Array(copy), /\/Type\s*\/Metadata\b/g, 'm');
  return copy;
}

export const restoreMetadataType = (bytes: Uint8Array) => rename(bytes, /\/Type\s*\/metadata\b/g, 'M');
