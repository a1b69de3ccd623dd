import { PDFHexString, type PDFString } from '@cantoo/pdf-lib';

/** Byte order marks. */
const byteOrderMarks: [start: number[], encoding: string][] = [
  [[0xfe, 0xff], 'utf-16be'],
  [[0xff, 0xfe], 'utf-16le'],
  [[0xef, 0xbb, 0xbf], 'utf-8'],
];
const statedEncoding = (bytes: Uint8Array) =>
  byteOrderMarks.find(([start]) => start.every((byte, at) => bytes[at] === byte))?.[1];

export const decodeStream = (bytes: Uint8Array) => new TextDecoder(statedEncoding(bytes)).decode(bytes);

/** pdf-lib can only decode this many characters at once. */
const maxLetters = 8192;

export function decodeText(value: PDFString | PDFHexString): string {
  const bytes = value.asBytes();
  if (statedEncoding(bytes)) return decodeStream(bytes);
  let text = '';
  for (let at = 0; at < bytes.length; at += maxLetters) {
    text += PDFHexString.fromBytes(bytes.subarray(at, at + maxLetters)).decodeText();
  }
  return text;
}

/** Decodes numeric entities. Replaces named ones by spaces, because most of them are punctuation. */
export const decodeEntities = (text: string) =>
  text.replace(/&(?:#(x[\da-f]{1,5}|\d{1,5})|\w+);/gi, (_, code) =>
    code ? String.fromCodePoint(Number(`0${code}`)) : ' ',
  );

/** Older documents don't state their encoding, so try the common ones. */
export function* decodeWithCommonEncodings(bytes: Uint8Array) {
  yield decodeStream(bytes);
  for (const encoding of ['utf-16le', 'windows-1252']) yield new TextDecoder(encoding).decode(bytes);
}
