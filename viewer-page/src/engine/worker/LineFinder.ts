/** Where scripts join words without blanks, each of their letters counts as one. */
const anyWord = /[\p{Lo}\p{Lm}]\p{M}*|[\p{Lu}\p{Ll}\p{Lt}\p{M}\p{Nd}]+/gu;

/** Shorter lines stand everywhere by chance. A sign that stands for a syllable tells as much as two letters. */
const fewestLetters = 4;
const anySyllable = /[\p{Ideographic}\p{Script=Hangul}]/gu;
export const isTelling = (line: string) =>
  line.replace(anySyllable, 'xx').replace(/[^\p{L}\p{N}]/gu, '').length >= fewestLetters;

/** Some programs write an accent beside its letter, or two letters as one sign. */
const unified = (text: string) => text.normalize('NFKC');

interface Step {
  next: Map<string, Step>;
  /** The one that ends here. */
  line?: string;
}

/**
 * Finds lines in texts, whatever stands between their words: names and addresses join them with other signs than blanks.
 * A long report has thousands, so each word of a text is looked at once for all of them.
 */
export class LineFinder {
  /** As they are compared. */
  readonly lines = new Set<string>();
  private readonly first: Step = { next: new Map() };

  constructor(lines: Iterable<string>) {
    for (const line of lines) {
      const words = Array.from(unified(line).matchAll(anyWord), ([word]) => word.toLowerCase());
      let step = this.first;
      for (const word of words) {
        const next: Step = step.next.get(word) ?? { next: new Map() };
        step.next.set(word, next);
        step = next;
      }
      // A page's number, say, would black out that of a layer.
      if (words.join('').length < 2) continue;
      step.line = words.join(' ');
      this.lines.add(step.line);
    }
  }

  find(text: string) {
    const found: { line: string; start: number; end: number }[] = [];
    let begun: { start: number; step: Step }[] = [];
    for (const { 0: written, index } of this.first.next.size > 0 ? unified(text).matchAll(anyWord) : []) {
      const word = written.toLowerCase();
      begun.push({ start: index, step: this.first });
      begun = begun.flatMap(({ start, step }) => {
        const next = step.next.get(word);
        if (next?.line) found.push({ line: next.line, start, end: index + written.length });
        return next ? { start, step: next } : [];
      });
    }
    return found;
  }

  isIn = (text: string) => this.find(text).length > 0;

  /** The text itself where none is in it. */
  blackOut(text: string): string {
    const found = this.find(text).sort((a, b) => a.start - b.start);
    if (found.length === 0) return text;
    const plain = unified(text);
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
