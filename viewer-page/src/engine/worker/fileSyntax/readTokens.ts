/** A keyword, name, string, array or dictionary, with its position. */
export interface Token {
  start: number;
  end: number;
  /** The object number, if the token is a reference. */
  reference?: number;
}

const codeOf = (sign: string) => sign.charCodeAt(0);
const [word, blank, delimiter] = [0, 1, 2];
/**
 * Past the end of the bytes a lookup gives undefined, which is none of the three kinds, so loops
 * over word bytes stop there without a bounds check.
 */
const kinds = new Uint8Array(256).fill(word);
for (const sign of '\0\t\n\f\r ') kinds[codeOf(sign)] = blank;
for (const sign of '()<>[]{}/%') kinds[codeOf(sign)] = delimiter;
const [backslash, opening, closing, less, greater, openingSquare, closingSquare] = Array.from('\\()<>[]', codeOf);
const [zero, letterR, letterE, letterS] = Array.from('0Res', codeOf);

/**
 * Expects the place just after the opening parenthesis, hence a depth of 1, and gives the place
 * after its closing partner. A backslash skips the next byte, so "a\)b)" ends at the last
 * parenthesis.
 */
function endOfText(bytes: Uint8Array, start: number): number {
  let at = start;
  for (let depth = 1; depth > 0 && at < bytes.length; at++) {
    const byte = bytes[at];
    if (byte === backslash) at++;
    else if (byte === opening) depth++;
    else if (byte === closing) depth--;
  }
  return at;
}

function numberAt(bytes: Uint8Array, start: number): number {
  let number = 0;
  for (let at = start; kinds[bytes[at]] === word; at++) number = number * 10 + bytes[at] - zero;
  return number;
}

/**
 * Reads up to "endobj", "stream" or "startxref", or to the end of the surrounding array or dictionary. `references`
 * includes those in nested values.
 */
export function readTokens(bytes: Uint8Array, from: number): { tokens: Token[]; references: number[] } {
  const tokens: Token[] = [];
  const references: number[] = [];
  let depth = 0;
  let outer = from;
  // Starts of the two latest tokens, at whatever depth. When the R of "12 0 R" is met they point
  // to "12" and "0", so the object number is read from beforeLast.
  let [beforeLast, last] = [from, from];
  for (let at = from; at < bytes.length; ) {
    const start = at++;
    const first = bytes[start];
    if (kinds[first] === blank) continue;
    // Within brackets this stays put, so that a nested value becomes one token from its opening
    // bracket on.
    if (depth === 0) outer = start;
    const isDouble = (first === less || first === greater) && bytes[at] === first;
    if (isDouble) at++;
    let reference: number | undefined;
    if (first === openingSquare || (first === less && isDouble)) depth++;
    else if (first === closingSquare || first === greater) depth--;
    else if (first === opening) at = endOfText(bytes, at);
    else if (first === less) at = bytes.indexOf(greater, at) + 1 || bytes.length;
    else {
      while (kinds[bytes[at]] === word) at++;
      if (depth === 0 && (first === letterE || first === letterS)) break;
      if (first === letterR && at === start + 1) {
        reference = numberAt(bytes, beforeLast);
        references.push(reference);
      }
    }
    // A closing bracket without an opening one ends the array or dictionary that reading began in.
    if (depth < 0) break;
    if (depth === 0) {
      if (reference !== undefined) {
        // The object number and the generation were stored as tokens of their own; one token for
        // the whole reference replaces them.
        tokens.pop();
        tokens.pop();
        outer = beforeLast;
      }
      tokens.push({ start: outer, end: at, reference });
    }
    beforeLast = last;
    last = start;
  }
  return { tokens, references };
}

export function isWrittenAt(bytes: Uint8Array, start: number, text: string): boolean {
  let same = 0;
  while (same < text.length && bytes[start + same] === text.charCodeAt(same)) same++;
  return same === text.length;
}

/** Returns the tokens of the key and its value. Empty if there is no dictionary with that key at `start`. */
export function entryOf(bytes: Uint8Array, start: number, name: string): Token[] {
  if (!isWrittenAt(bytes, start, '<<')) return [];
  const { tokens } = readTokens(bytes, start + 2);
  const isName = (token: Token) => token.end - token.start === name.length && isWrittenAt(bytes, token.start, name);
  // Keys stand at even places, since a reference counts as one token. In "<</Type/Size/Size 5>>"
  // the value /Size at 1 is passed over and the key at 2 is found.
  const place = tokens.findIndex((token, at) => at % 2 === 0 && isName(token));
  return place < 0 ? [] : tokens.slice(place, place + 2);
}
