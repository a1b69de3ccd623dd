/*
 * Holds the tools that add something with a single tap: notes, texts and dates. They share
 * createPlacingTool, which ignores moves and calls its callback with the position where the
 * pointer is released. The text tool wraps it, because a tap can also mean that the open text is
 * finished.
 */
import { serviceClock } from '@/platform/basics/serviceClock';
import { writeBox } from '../annotations/geometry';
import { withTextBox } from '../annotations/textBox';
import { makeElement } from '../annotations/XfdfElement';
import type { DrawingContext } from './DrawingContext';
import type { TextEditing } from './TextEditing';
import { cornerForTouch, textElement } from './TextEditing';
import { type PointerPosition, pixelsBetween, type Tool } from './Tool';

const noteSide = 24;
const tapPixels = 12;

/** Creates a tool that places something where the user taps. */
export function createPlacingTool(place: (pointer: PointerPosition) => void): Tool {
  return {
    addsByTap: true,
    begin(start) {
      return {
        move: () => undefined,
        end(pointer) {
          // A pointer that ends 12 or more pixels from its start was not a tap, and places
          // nothing.
          if (pixelsBetween(start, pointer) < tapPixels) place(pointer);
        },
        cancel: () => undefined,
      };
    },
  };
}

export const createNoteTool = ({ editor, style }: DrawingContext) =>
  createPlacingTool(({ page, point }) => {
    // Centres the note on the tap and keeps it on the page. With a start of 0 and a length of 600,
    // a tap at 5 gives 0 instead of -7, and a tap at 598 gives 576 instead of 586.
    const inside = (value: number, start: number, length: number) =>
      Math.min(start + length - noteSide, Math.max(start, value - noteSide / 2));
    const [x, y] = [inside(point.x, page.left, page.width), inside(point.y, page.bottom, page.height)];
    const attributes = { rect: writeBox([x, y, x + noteSide, y + noteSide]), icon: 'Comment', color: style().color };
    editor.add(makeElement('text', attributes, makeElement('contents')), page.key);
  });

/** A tap outside a text that is being edited only finishes it. */
export function createTextTool(editing: TextEditing, { style }: DrawingContext): Tool {
  const tool = createPlacingTool(({ page, point }) => editing.beginNew(page, point, style()));
  return {
    ...tool,
    begin(pointer) {
      if (!editing.isOpen) return tool.begin(pointer);
      // Without a returned drag, the release of this tap cannot place a second text.
      editing.finish();
      return undefined;
    },
    leave: () => editing.finish(),
  };
}

export const createDateTool = ({ editor, style }: DrawingContext) =>
  createPlacingTool(({ page, point }) => {
    const corner = cornerForTouch(page, point, style());
    // The day and its format follow the time zone and locale of the browser.
    const today = new Date(serviceClock.now()).toLocaleDateString();
    editor.add(withTextBox(textElement(today, page.turns, style()), { corner }, page), page.key);
  });
