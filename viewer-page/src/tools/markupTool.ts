/*
 * Turns a drag over page text into a highlight, underline, squiggly or strikeout annotation. The
 * text of the page is requested when the drag begins. Moves draw a preview as soon as that text is
 * there, and the end of the drag waits for it before it adds the annotation. Preview and result go
 * through the same build function and carry the same name, so they cover the same characters for
 * the same pointer position.
 */
import { v4 as newName } from 'uuid';
import { withStyle } from '../annotations/annotationStyle';
import { withQuads } from '../annotations/geometry';
import { makeElement, withAttributes, withCustomData, type XfdfElement } from '../annotations/XfdfElement';
import type { Toasts } from '../Toasts';
import { type PageTexts, unreadableText } from '../text/PageTexts';
import type { ReadingText } from '../text/readingText';
import { charactersBetween, quadsBetween, textBetween, wordRangeBetween } from '../text/textRuns';
import type { DrawingContext } from './DrawingContext';
import { type PointerPosition, pixelsBetween, type Tool } from './Tool';

const minDragPixels = 6;

/**
 * Needs an entry for each character in the pattern of asPreview. Without one, the word "undefined"
 * would appear in the text. The replacement runs in one pass, so the ampersand of an inserted
 * reference is not escaped again.
 */
const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '@': '&#64;' };

/** Escapes the text, because the app renders it as HTML, and sends emails to people mentioned with "@". */
const asPreview = (words: string) => words.replace(/[&<>@]/g, (character) => references[character]);

function markupElement(name: string, text: ReadingText, first: number, last: number): XfdfElement | undefined {
  const lines = quadsBetween(text, first, last);
  // Line breaks and runs of spaces become one space: "two\n  words" is stored as "two words".
  const covered = textBetween(text, first, last).trim().replace(/\s+/g, ' ');
  if (lines.length === 0) return undefined;
  const element = withQuads(makeElement(name), lines);
  return withCustomData(element, { 'trn-annot-preview': asPreview(covered) });
}

/** Marks the text between the start of the drag and the pointer. */
export function createMarkupTool(name: string, texts: PageTexts, context: DrawingContext, notices: Toasts): Tool {
  const { editor, style, preview, endPreview } = context;
  return {
    begin(start) {
      const { page, pageIndex } = start;
      const annotationName = newName();
      let last: PointerPosition = start;
      let isOver = false;
      // Reads `last` and the style when it is called, not when the drag begins. Touch drags grow
      // to whole words, other pointers mark single characters.
      const build = (text: ReadingText) => {
        const passed = (start.pointerType === 'touch' ? wordRangeBetween : charactersBetween)(
          text,
          start.point,
          last.point,
        );
        const element = passed && markupElement(name, text, ...passed);
        return element && withAttributes(withStyle(element, style()), { name: annotationName });
      };
      const show = (text: ReadingText) => {
        const element = build(text);
        // The text may arrive before the first move, when there is nothing to show yet, or after
        // the end, when a preview would be left behind.
        if (element && !isOver && last !== start) preview(page, element);
      };
      const reading = texts.read(page.key, pageIndex);
      reading.then(show, () => undefined);
      return {
        move(pointers) {
          last = pointers[pointers.length - 1];
          const text = texts.peek(page.key);
          if (text) show(text);
        },
        async end(pointer) {
          last = pointer;
          isOver = true;
          // Despite its name, this is about distance and not about the kind of pointer: less than
          // 6 pixels counts as a tap, also with a mouse.
          const isTouch = pixelsBetween(start, pointer) < minDragPixels;
          const text = await reading.catch(() => undefined);
          const element = text && build(text);
          // A tap on a page with text stays silent. A drag that finds nothing, or a tap on a page
          // without any characters, gets a message.
          const isNoticed = !isTouch || text?.characters.length === 0;
          if (!text) notices.show(unreadableText);
          else if (!element && isNoticed) notices.show('There is no text here to mark');
          if (element && !isTouch) editor.add(element, page.key);
          else endPreview(page, annotationName);
        },
        cancel() {
          isOver = true;
          endPreview(page, annotationName);
        },
      };
    },
  };
}
