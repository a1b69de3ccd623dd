/**
 * Letters without upper and lower case count as words of their own, because many of their scripts have no spaces.
 * Redacted characters separate words.
 */
const anyWord = /█|[\p{Lo}\p{Lm}]\p{M}*|[\p{Lu}\p{Ll}\p{Lt}\p{M}\p{Nd}]+/gu;

/** Shorter lines occur everywhere by chance. A character that stands for a syllable counts as two. */
const minCharacters = 4;
const anySyllable = /[\p{Ideographic}\p{Script=Hangul}]/gu;
export const isDistinctive = (line: string) =>
  line.replace(anySyllable, 'xx').replace(/[^\p{L}\p{N}]/gu, '').length >= minCharacters;

/** Some programs write accents as separate characters, or two letters as a ligature. */
const normalizeText = (text: string) => text.normalize('NFKC');

/** Greek sigma has another lower-case form at the end of a word, so the same word could differ between texts. */
const lowerCase = (text: string) => text.toLowerCase().replaceAll('ς', 'σ');

/** With more lines, testing for the longest words first is no longer faster. */
const fewLines = 100;

interface TrieNode {
  next: Map<string, TrieNode>;
  /** The line that ends at this node. */
  line?: string;
}

/**
 * Finds lines in a text, whatever separates their words: in names and addresses, that isn't always a space. Uses a
 * trie, because a long report has thousands of lines.
 */
export class PhraseMatcher {
  /** In normalized form. */
  readonly lines = new Set<string>();
  private readonly first: TrieNode = { next: new Map() };
  /** Matches the longest word of each line. */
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
      // A single character, such as a page number, would match in too many places.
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
    // Don't collect all matches first: embedded files have millions of words.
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

  /** Returns the same text if it contains none of the lines. */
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
