/**
 * Turns strings between PDF syntax and text: reading undoes escapes or hex pairs into one
 * character per byte, then joins pairs as UTF-16 if they start with FE FF.
 */
const escapes: Record<string, string> = { n: '\n', r: '\r' };

/** A text as the engine writes it into a file. */
export function readFileText(written: string): string {
  const content = written.slice(1, -1);
  const bytes = written.startsWith('(')
    ? content.replace(/\\([\s\S])/g, (_, letter) => escapes[letter] ?? letter)
    : content.replace(/\s/g, '').replace(/../g, (code) => String.fromCharCode(Number.parseInt(code, 16)));
  if (!bytes.startsWith('\xfe\xff')) return bytes;
  return bytes
    .slice(2)
    .replace(/[\s\S]{2}/g, (pair) => String.fromCharCode(pair.charCodeAt(0) * 256 + pair.charCodeAt(1)));
}

/**
 * Gives hex whatever the text: "A" becomes <FEFF0041>.
 */
export const writeFileText = (text: string) =>
  `<FEFF${Array.from({ length: text.length }, (_, at) => text.charCodeAt(at).toString(16).padStart(4, '0')).join('')}>`;
