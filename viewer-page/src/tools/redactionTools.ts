/*
 * Marks areas for redaction, either as a free box or along lines of text. Both tools share one
 * drag handler and differ in two functions: `draft` gives boxes at once for the moves, `cover` may
 * wait and gives the final ones. Drafts and finished areas go to the redaction object, not to the
 * annotation editor.
 */
import type { Redaction } from '../redaction/Redaction';
import type { Toasts } from '../Toasts';
import { type PageTexts, unreadableText } from '../text/PageTexts';
import { linesBetween, wordRangeBetween } from '../text/textRuns';
import { type Box, boxAround, isFlat } from '../view/pageSpace';
import { type PointerPosition, pixelsBetween, type Tool } from './Tool';

const minDragPixels = 6;

/** Tapping selects an area to redact. Dragging adds one with the boxes that `cover` returns. */
function createRedactionTool(
  redaction: Redaction,
  cover: (from: PointerPosition, to: PointerPosition) => Promise<Box[]>,
  draft: (from: PointerPosition, to: PointerPosition) => Box[],
): Tool {
  return {
    begin(start) {
      let last = start;
      // Measured against the latest position, so a drag that returns to its start ends as a tap.
      const isDrag = () => pixelsBetween(start, last) >= minDragPixels;
      return {
        move(pointers) {
          last = pointers[pointers.length - 1];
          if (isDrag()) redaction.showDraft(start.page, draft(start, last));
        },
        async end(pointer) {
          last = pointer;
          // Removed before the wait for `cover`, so no draft stays on the page while text is being
          // read.
          redaction.showDraft(start.page, []);
          // A tap where there is no area sets the selection to undefined, which clears it.
          if (isDrag()) redaction.add(start.page, await cover(start, pointer));
          else redaction.selected.value = redaction.areaAt(start.page.key, pointer.point)?.id;
        },
        cancel: () => redaction.showDraft(start.page, []),
      };
    },
  };
}

const between = (from: PointerPosition, to: PointerPosition): Box[] => [boxAround([from.point, to.point])];

export const createAreaRedactionTool = (redaction: Redaction) =>
  createRedactionTool(redaction, async (from, to) => between(from, to).filter((box) => !isFlat(box)), between);

export function createTextRedactionTool(redaction: Redaction, texts: PageTexts, notices: Toasts) {
  // Works with text that is already loaded, and returns no boxes until then. That lets it serve as
  // the draft too.
  const linesOf = (from: PointerPosition, to: PointerPosition): Box[] => {
    const text = texts.peek(from.page.key);
    const passed = text && wordRangeBetween(text, from.point, to.point);
    return passed ? linesBetween(text, ...passed) : [];
  };
  const cover = async (from: PointerPosition, to: PointerPosition) => {
    await texts.read(from.page.key, from.pageIndex).catch(() => notices.show(unreadableText));
    return linesOf(from, to);
  };
  const tool = createRedactionTool(redaction, cover, linesOf);
  return {
    begin(pointer: PointerPosition) {
      // Starts reading early, so that moves can soon show a draft. A failure is ignored here,
      // because `cover` reports it at the end of the drag.
      void texts.read(pointer.page.key, pointer.pageIndex).catch(() => undefined);
      return tool.begin(pointer);
    },
  };
}
