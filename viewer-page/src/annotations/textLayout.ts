import { maxLines } from './annotationLimits';

const lineHeight = 1.25;
const baseline = 0.95;
export const textFont = 'Helvetica, Arial, "Liberation Sans", sans-serif';

type MeasureText = (text: string, fontSize: number) => number;

let context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D | null | undefined;

/** Measures at a fixed size, because browsers round the widths of small text. */
const measureText: MeasureText = (text, fontSize) => {
  // Web workers have no `document`.
  context ??=
    typeof OffscreenCanvas === 'undefined'
      ? document.createElement('canvas').getContext('2d')
      : new OffscreenCanvas(1, 1).getContext('2d');
  if (!context) return text.length * fontSize * 0.5;
  context.font = `100px ${textFont}`;
  return (context.measureText(text).width / 100) * fontSize;
};

/** Returns how many characters fit into a line. Measures only the beginning of long texts. */
function countFitting(text: string, fits: (line: string) => boolean): number {
  let [least, most] = [1, 2];
  while (most < text.length && fits(text.slice(0, most))) [least, most] = [most, most * 2];
  if (most >= text.length && fits(text)) return text.length;
  most = Math.min(most, text.length);
  while (most - least > 1) {
    const middle = (least + most) >> 1;
    if (fits(text.slice(0, middle))) least = middle;
    else most = middle;
  }
  // Don't split surrogate pairs.
  const isInside = /[\udc00-\udfff]/.test(text[least] ?? '');
  return isInside ? (least > 1 ? least - 1 : 2) : least;
}

const isSpace = (character: string | undefined) => character !== undefined && /\s/.test(character);

/** Spaces at the end of a line may extend beyond the edge. */
function countInLine(text: string, fits: (line: string) => boolean): number {
  const fitting = countFitting(text, fits);
  let end = fitting;
  while (isSpace(text[end])) end++;
  if (end > fitting || end === text.length) return end;
  while (end > 0 && !isSpace(text[end - 1])) end--;
  return end || fitting;
}

/**
 * Breaks lines between words, and long words where necessary. Returns at most `maxLines` lines: in a very narrow box,
 * each character has a line of its own.
 */
export function wrapText(text: string, width: number, fontSize: number, measure: MeasureText = measureText): string[] {
  const fits = (line: string) => measure(line, fontSize) <= width + 0.5;
  const lines: string[] = [];
  for (const paragraph of text.split(/\r\n|\r|\n/)) {
    let start = 0;
    do {
      if (lines.length === maxLines) return lines;
      const end = start + countInLine(paragraph.slice(start), fits);
      lines.push(paragraph.slice(start, end));
      start = end;
    } while (start < paragraph.length);
  }
  return lines;
}

/** The first letter decides. */
export const hasRightToLeftText = (text: string) =>
  /^[^\p{L}]*[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]/u.test(text);

export const lineOffsets = (fontSize: number) => ({ step: fontSize * lineHeight, first: fontSize * baseline });

/** Returns the size of the text without automatic line breaks. */
export function naturalSize(text: string, fontSize: number, measure: MeasureText = measureText) {
  const lines = text.split(/\r\n|\r|\n/);
  return {
    width: Math.max(fontSize * 0.6, ...lines.map((line) => measure(line, fontSize))) + 1,
    height: lines.length * fontSize * lineHeight,
  };
}

/** PDFium only writes Western European characters and silently omits all others. */
const writable =
  /^[\n\r\t\u0020-\u007e\u00a0-\u00ff\u20ac\u201a-\u201e\u2026\u2020\u2021\u2030\u2039\u203a\u2018-\u201d\u2022\u2013\u2014\u2122\u0152\u0153\u0160\u0161\u0178\u017d\u017e]*$/;

export const canEngineWrite = (text: string) => writable.test(text.normalize('NFC'));
