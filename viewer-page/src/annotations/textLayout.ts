import { maxLines } from './annotationLimits';
import { widthOfCharacter } from './characterWidths';

const lineHeight = 1.25;
const baseline = 0.95;
/** Part of the viewer page, so that text looks the same on every device. The others are for missing characters. */
export const textFont = 'Arimo, Helvetica, Arial, "Liberation Sans", sans-serif';

/** Lines can extend this far beyond the edge, because boxes have rounded sides. */
export const tolerance = 0.5;

export function widthOfText(text: string, fontSize: number): number {
  let width = 0;
  for (const character of text) width += widthOfCharacter(character);
  return width * fontSize;
}

/** Each word has the spaces behind it. They may extend beyond the edge. */
const words = /\S+\s*|\s+/g;

/**
 * Breaks lines between words, and long words where necessary. Returns at most `maxLines` lines: in a very narrow box,
 * each character has a line of its own.
 */
export function wrapText(text: string, width: number, fontSize: number): string[] {
  const room = width + tolerance;
  const lines: string[] = [];
  for (const paragraph of text.split(/\r\n|\r|\n/)) {
    let line = '';
    let used = 0;
    const breakLine = () => {
      lines.push(line);
      [line, used] = ['', 0];
    };
    for (const [word] of paragraph.matchAll(words)) {
      const end = word.trimEnd().length;
      if (line && used + widthOfText(word.slice(0, end), fontSize) > room) breakLine();
      for (const character of word.slice(0, end)) {
        const own = widthOfCharacter(character) * fontSize;
        if (line && own > 0 && used + own > room) breakLine();
        line += character;
        used += own;
      }
      line += word.slice(end);
      used += widthOfText(word.slice(end), fontSize);
    }
    breakLine();
  }
  return lines.slice(0, maxLines);
}

/** The first letter decides. */
export const hasRightToLeftText = (text: string) =>
  /^[^\p{L}]*[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]/u.test(text);

export const lineOffsets = (fontSize: number) => ({ step: fontSize * lineHeight, first: fontSize * baseline });

/** Returns the width of the text without automatic line breaks. */
export const naturalWidth = (text: string, fontSize: number) =>
  Math.max(fontSize * 0.6, ...text.split(/\r\n|\r|\n/).map((line) => widthOfText(line, fontSize))) + 1;

/** PDFium only writes Western European characters and silently omits all others. */
const writable =
  /^[\n\r\t\u0020-\u007e\u00a0-\u00ff\u20ac\u201a-\u201e\u2026\u2020\u2021\u2030\u2039\u203a\u2018-\u201d\u2022\u2013\u2014\u2122\u0152\u0153\u0160\u0161\u0178\u017d\u017e]*$/;

export const canEngineWrite = (text: string) => writable.test(text.normalize('NFC'));
