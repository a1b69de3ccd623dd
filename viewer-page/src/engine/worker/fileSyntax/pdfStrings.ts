import { binaryStringToBytes, bytesToBinaryString } from './compactFile';

const escapes: Record<string, string> = { n: '\n', r: '\r' };

/** What files write for letters that Latin doesn't have. */
const specials = new Map(
  [
    [0x18, '˘ˇˆ˙˝˛˚˜'],
    [0x80, '•†‡…—–ƒ⁄‹›−‰„“”‘’‚™ﬁﬂŁŒŠŸŽıłœšž'],
    [0xa0, '€'],
  ].flatMap(([first, letters]) =>
    Array.from(letters as string, (letter, at) => [String.fromCharCode((first as number) + at), letter] as const),
  ),
);

/** Texts say with their first bytes how the others are to be read. */
const decoders: [start: string, decoder: TextDecoder][] = [
  ['\xfe\xff', new TextDecoder('utf-16be')],
  ['\xff\xfe', new TextDecoder('utf-16le')],
  ['\xef\xbb\xbf', new TextDecoder()],
];
const decoderFor = (text: string) => decoders.find(([start]) => text.startsWith(start))?.[1];

export const readStreamText = (bytes: Uint8Array) =>
  (decoderFor(bytesToBinaryString(bytes.subarray(0, 3))) ?? new TextDecoder()).decode(bytes);

/** XML and pages of the web write some letters as their number, and others by a name: those are mostly signs. */
export const decodeEntities = (text: string) =>
  text.replace(/&(?:#(x[\da-f]{1,5}|\d{1,5})|\w+);/gi, (_, code) =>
    code ? String.fromCodePoint(Number(`0${code}`)) : ' ',
  );

export const anyPdfString = /\((?:\\[\s\S]|[^\\()])*\)|<[\dA-Fa-f\s]+>/g;

/** A text as the engine writes it into a file. */
export function decodePdfString(written: string): string {
  const content = written.slice(1, -1);
  const text = written.startsWith('(')
    ? content.replace(/\\([\s\S])/g, (_, letter) => escapes[letter] ?? letter)
    : content.replace(/\s/g, '').replace(/../g, (code) => String.fromCharCode(Number.parseInt(code, 16)));
  const decoder = decoderFor(text);
  if (decoder) return decoder.decode(binaryStringToBytes(text));
  return text.replace(/[^ -~]/g, (letter) => specials.get(letter) ?? letter);
}

export const encodePdfString = (text: string) =>
  `<FEFF${Array.from({ length: text.length }, (_, at) => text.charCodeAt(at).toString(16).padStart(4, '0')).join('')}>`;

/** A name as it stands in a file, without its slash. */
export const decodePdfName = (written: string) =>
  written.replace(/#([\dA-Fa-f]{2})/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
