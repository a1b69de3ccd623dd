/** Where scripts join words without blanks, each of their letters counts as one. What is blacked out parts words. */
const anyWord = /█|[\p{Lo}\p{Lm}]\p{M}*|[\p{Lu}\p{Ll}\p{Lt}\p{M}\p{Nd}]+/gu;

/** Shorter lines stand everywhere by chance. A sign that stands for a syllable tells as much as two letters. */
const minCharacters = 4;
const anySyllable = /[\p{Ideographic}\p{Script=Hangul}]/gu;
export const isDistinctive = (line: string) =>
  line.replace(anySyllable, 'xx').replace(/[^\p{L}\p{N}]/gu, '').length >= minCharacters;

/** Some programs write an accent beside its letter, or two letters as one sign. */
const normalizeText = (text: string) => text.normalize('NFKC');

/** One Greek letter has two small forms, by what follows it: a word alone would differ from the same one in a text. */
const lowerCase = (text: string) => text.toLowerCase().replaceAll('ς', 'σ');

/** Of so many, it is worth a look first whether one can be in a text at all. */
const fewLines = 100;

interface TrieNode {
  next: Map<string, TrieNode>;
  /** The one that ends here. */
  line?: string;
}

/**
 * Finds lines in texts, whatever stands between their words: names and addresses join them with other signs than blanks.
 * A long report has thousands, so each word of a text is looked at once for all of them.
 */
export class PhraseMatcher {
  /** As they are compared. */
  readonly lines = new Set<string>();
  private readonly first: TrieNode = { next: new Map() };
  /** The longest word of each. */
  private readonly hints: RegExp;

  constructor(lines: Iterable<string>) {
    const hints = new Set<string>();
    for (const line of lines) {
      const words = Array.from(normalizeText(line).replaceAll('█', ' ').matchAll(anyWord), ([word]) => lowerCase(word));
      let step = this.first;
      for (const word of words) {
        const next: TrieNode = step.next.get(word) ?? { next: new Map() };
        step.next.set(word, next);
        step = next;
      }
      // A page's number, say, would black out that of a layer.
      if (words.join('').length < 2) continue;
      step.line = words.join(' ');
      this.lines.add(step.line);
      hints.add(words.reduce((longest, word) => (word.length > longest.length ? word : longest)));
    }
    this.hints = new RegExp(this.lines.size > fewLines ? '' : [...hints].join('|'));
  }

  find(text: string) {
    const found: { line: string; start: number; end: number }[] = [];
    const plain = normalizeText(text);
    if (this.lines.size === 0 || !this.hints.test(lowerCase(plain))) return found;
    let begun: { start: number; step: TrieNode }[] = [];
    // Attached files have millions of words.
    for (let match = anyWord.exec(plain); match; match = anyWord.exec(plain)) {
      const word = lowerCase(match[0]);
      if (begun.length === 0 && !this.first.next.has(word)) continue;
      const end = anyWord.lastIndex;
      begun = [...begun, { start: match.index, step: this.first }].flatMap(({ start, step }) => {
        const next = step.next.get(word);
        if (next?.line) found.push({ line: next.line, start, end });
        return next ? { start, step: next } : [];
      });
    }
    return found;
  }

  matches = (text: string) => this.find(text).length > 0;

  /** The text itself where none is in it. */
  redactText(text: string): string {
    const found = this.find(text).sort((a, b) => a.start - b.start);
    if (found.length === 0) return text;
    const plain = normalizeText(text);
    let rest = '';
    let passed = 0;
    for (const { start, end } of found) {
      const from = Math.max(start, passed);
      rest += plain.slice(passed, from) + plain.slice(from, end).replace(/\S/gu, '█');
      passed = Math.max(passed, end);
    }
    return rest + plain.slice(passed);
  }
}
