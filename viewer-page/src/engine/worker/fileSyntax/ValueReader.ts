/** Where something stands in a file. */
export interface Value {
  start: number;
  /**
   * Exclusive: the offset just behind the last byte.
   */
  end: number;
  /** The number of the object that is meant. */
  reference?: number;
}

/** In a list, its name is empty. */
export interface Part extends Value {
  /**
   * Includes the slash, so `/A` spans two bytes.
   */
  nameStart: number;
  nameEnd: number;
}

const codeOf = (sign: string) => sign.charCodeAt(0);
const [word, blank, delimiter] = [0, 1, 2];
const kinds = new Uint8Array(256).fill(word);
for (const sign of '\0\t\n\f\r ') kinds[codeOf(sign)] = blank;
for (const sign of '()<>[]{}/%') kinds[codeOf(sign)] = delimiter;
const [backslash, opening, closing, less, greater] = Array.from('\\()<>', codeOf);
const [openingSquare, closingSquare, zero, nine, letterR] = Array.from('[]09R', codeOf);

/** Reads values one after the other, and looks at each byte only a few times. */
export class ValueReader {
  /** All that were met, also within other values. */
  readonly references: number[] = [];

  constructor(
    private readonly bytes: Uint8Array,
    private at = 0,
  ) {}

  /**
   * Needs the bounds check only for safety of reading; `readWord` does without one, since a byte
   * behind the end has no kind and so never equals `word`.
   */
  private skip(kind: number) {
    while (this.at < this.bytes.length && kinds[this.bytes[this.at]] === kind) this.at++;
  }

  /** Nothing where something else begins. */
  readWord(): string {
    this.skip(blank);
    let text = '';
    for (; kinds[this.bytes[this.at]] === word; this.at++) text += String.fromCharCode(this.bytes[this.at]);
    return text;
  }

  /**
   * Takes unsigned digits only. Without a digit it gives undefined, and the position has moved
   * past blanks at most.
   */
  readNumber(): number | undefined {
    this.skip(blank);
    const start = this.at;
    let number = 0;
    for (let digit = this.bytes[start]; digit >= zero && digit <= nine; digit = this.bytes[++this.at]) {
      number = number * 10 + digit - zero;
    }
    return this.at > start ? number : undefined;
  }

  /**
   * For `12 0 R` gives 12. A failed attempt leaves the position somewhere behind the first number,
   * so the caller has to go back.
   */
  private readReference(): number | undefined {
    const number = this.readNumber();
    if (number === undefined || this.readNumber() === undefined) return undefined;
    this.skip(blank);
    return this.bytes[this.at++] === letterR ? number : undefined;
  }

  private skipText() {
    // Starts at 1 because the opening bracket is already consumed. Inner pairs must balance, and a
    // backslash skips the byte after it, so `(a\)b)` ends at the last bracket.
    for (let depth = 1; depth > 0 && this.at < this.bytes.length; this.at++) {
      const byte = this.bytes[this.at];
      if (byte === backslash) this.at++;
      else if (byte === opening) depth++;
      else if (byte === closing) depth--;
    }
  }

  /** A sign, text, word or reference. Gives how much deeper what follows stands within lists and dictionaries. */
  private skipPart(): number {
    this.skip(blank);
    const start = this.at++;
    const first = this.bytes[start];
    if (first === openingSquare) return 1;
    if (first === closingSquare) return -1;
    if ((first === less || first === greater) && this.bytes[this.at] === first) {
      this.at++;
      return first === less ? 1 : -1;
    }
    // An unclosed `<` runs to the end: `indexOf` gives -1, the sum is 0, and `||` then picks the
    // length.
    if (first === opening) this.skipText();
    else if (first === less) this.at = this.bytes.indexOf(greater, this.at) + 1 || this.bytes.length;
    else {
      this.at = start;
      const reference = first >= zero && first <= nine ? this.readReference() : undefined;
      if (reference !== undefined) this.references.push(reference);
      else {
        // Goes back after a failed reference, so that of `12 0 5` only `12` is taken. Stepping
        // over one byte first ensures progress and passes the slash of a name.
        this.at = start + 1;
        this.skip(word);
      }
    }
    return 0;
  }

  read(): Value {
    this.skip(blank);
    const start = this.at;
    // A value that is itself a reference lands at exactly this index. For `[1 0 R 2 0 R]` the
    // depth is 1 after the first part, so both numbers are collected but none is returned as the
    // value's own.
    const known = this.references.length;
    let depth = this.skipPart();
    const reference = depth === 0 ? this.references[known] : undefined;
    while (depth > 0 && this.at < this.bytes.length) depth += this.skipPart();
    return { start, end: this.at, reference };
  }

  /** What the list or dictionary holds that begins here. */
  *readParts(): Generator<Part> {
    // The position must be exactly on the bracket, because blanks are skipped only after this
    // check.
    const isList = this.bytes[this.at] === openingSquare;
    if (this.skipPart() !== 1) return;
    for (this.skip(blank); this.at < this.bytes.length; this.skip(blank)) {
      const nameStart = this.at;
      // Inner values are consumed whole by `read`, so a closing sign met here belongs to this
      // container.
      if (this.bytes[nameStart] === (isList ? closingSquare : greater)) return;
      if (!isList) this.skipPart();
      const nameEnd = this.at;
      // For `<</A 1 0 R>>` at offset 0, the name spans 2 to 4, the value 5 to 10, and the
      // reference is 1.
      yield { nameStart, nameEnd, ...this.read() };
    }
  }
}

export const partsOf = (bytes: Uint8Array, { start }: Value) => [...new ValueReader(bytes, start).readParts()];

export function isWrittenAt(bytes: Uint8Array, start: number, text: string): boolean {
  let same = 0;
  // Behind the end the byte is undefined and matches nothing, so a text that is cut off gives
  // false.
  while (same < text.length && bytes[start + same] === text.charCodeAt(same)) same++;
  return same === text.length;
}

/** `name` as it is written. */
export function entryOf(bytes: Uint8Array, { start }: Value, name: string): Part | undefined {
  for (const part of new ValueReader(bytes, start).readParts()) {
    const { nameStart, nameEnd } = part;
    // The length must match too, or `/T` would also find `/Type`.
    if (nameEnd - nameStart === name.length && isWrittenAt(bytes, nameStart, name)) return part;
  }
  return undefined;
}
