/*
 * Keeps the selected text as one range of characters on a single page and draws it as boxes with
 * two handles. Gestures and handle drags don't draw anything themselves. They assign `range`,
 * whose watcher redraws the mounted views, while a view that mounts later is drawn from the
 * current value. Page text is read asynchronously, so a gesture can begin before there is anything
 * to select.
 */
import type { PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import type { PageTexts } from '../text/PageTexts';
import type { ReadingText } from '../text/readingText';
import { characterNear, charactersBetween, isOnText, linesBetween, textBetween, wordAround } from '../text/textRuns';
import type { Gesture, PointerPosition } from '../tools/Tool';
import type { PageLayers } from '../view/PageLayers';
import type { PageView } from '../view/PageView';
import { overlayBoxes } from '../view/pageOverlay';
import type { Point } from '../view/pageSpace';
import type { Viewport } from '../view/Viewport';

interface Range {
  page: PageInfo;
  pageIndex: number;
  text: ReadingText;
  /**
   * Indexes into `text`. Both ends belong to the selection, so `first` equals `last` for a single
   * character.
   */
  first: number;
  last: number;
}

/** The selected text, with handles to change it by touch. */
export class TextSelection {
  readonly range = new Signal<Range | undefined>(undefined);

  constructor(
    private readonly texts: PageTexts,
    layers: PageLayers,
    private readonly viewport: Viewport,
  ) {
    layers.onMount((view) => this.drawPage(view));
    this.range.watch(() => {
      for (const view of layers.views()) this.drawPage(view);
    });
  }

  get words(): string {
    const range = this.range.value;
    return range ? textBetween(range.text, range.first, range.last).trim() : '';
  }

  clear() {
    this.range.value = undefined;
  }

  /** Selects the word at the pointer. Dragging extends the selection by whole words. */
  beginWord({ page, pageIndex, point, pixelsPerPoint }: PointerPosition): Gesture {
    let latest = point;
    // Stays undefined until the text is read and the press proves to be on it. Until then `extend`
    // does nothing, and moves only update `latest`.
    let word: [number, number] | undefined;
    const extend = () => {
      const text = this.texts.peek(page.key);
      if (!text || !word) return;
      const end = characterNear(text, latest);
      // The first word stays selected in either direction. With a word at 10 to 14, a pointer in
      // the word 20 to 25 gives 10 to 25, and one in the word 2 to 5 gives 2 to 14.
      const other = end < word[0] || end > word[1] ? wordAround(text, end) : word;
      const [first, last] = [Math.min(word[0], other[0]), Math.max(word[1], other[1])];
      this.range.value = { page, pageIndex, text, first, last };
    };
    this.texts.read(page.key, pageIndex).then(
      (text) => {
        // The tolerance is 12 screen pixels, so 6 points at 2 pixels per point. A press farther
        // away leaves the earlier selection alone.
        if (!isOnText(text, point, 12 / pixelsPerPoint)) return;
        word = wordAround(text, characterNear(text, point));
        extend();
      },
      () => undefined,
    );
    return this.following((pointer) => {
      latest = pointer.point;
      extend();
    });
  }

  /** Selects character by character, for the mouse. */
  beginCharacters({ page, pageIndex, point }: PointerPosition): Gesture {
    this.clear();
    const select = async (to: Point) => {
      // With the text at hand nothing is awaited, so the range changes within the move event
      // itself.
      const text = this.texts.peek(page.key) ?? (await this.texts.read(page.key, pageIndex));
      const passed = charactersBetween(text, point, to);
      this.range.value = passed && { page, pageIndex, text, first: passed[0], last: passed[1] };
    };
    return this.following((pointer) => void select(pointer.point).catch(() => undefined));
  }

  private following(follow: (pointer: PointerPosition) => void): Gesture {
    // Follows the last pointer in the list. The release position counts as well, but cancelling
    // keeps what was selected so far.
    return { move: (pointers) => follow(pointers[pointers.length - 1]), end: follow, cancel: () => undefined };
  }

  private drawPage(view: PageView) {
    const range = this.range.value;
    // Other pages get an empty list, so they have no element to append a handle to.
    const lines = range?.page.key === view.page.key ? linesBetween(range.text, range.first, range.last) : [];
    const elements = overlayBoxes(
      view,
      'text-selection',
      lines.map((box) => ({ box })),
    );
    if (!range) return;
    elements[0]?.append(this.makeHandle(range, 'first'));
    // A selection within one line has both handles on the same box.
    elements.at(-1)?.append(this.makeHandle(range, 'last'));
  }

  private makeHandle({ pageIndex }: Range, side: 'first' | 'last') {
    const handle = document.createElement('div');
    handle.className = `text-handle is-${side}`;
    handle.addEventListener('pointerdown', (event) => {
      event.stopPropagation();
      const move = (moved: PointerEvent) => {
        // Read the current range at each move, because the one that the handle was made for is
        // soon replaced.
        const range = this.range.value;
        if (!range) return;
        const point = this.viewport.pointOnPage(pageIndex, this.viewport.pointOf(moved));
        const found = characterNear(range.text, point);
        if (found < 0) return;
        // The handles can't pass each other, so at least one character stays selected. In 10 to
        // 20, dragging the first handle to 25 gives 20 to 20.
        const next = side === 'first' ? { first: Math.min(found, range.last) } : { last: Math.max(found, range.first) };
        this.range.value = { ...range, ...next };
      };
      // Listen on `window`, because the handle is recreated at every move.
      const end = () => {
        window.removeEventListener('pointermove', move);
        window.removeEventListener('pointerup', end);
        window.removeEventListener('pointercancel', end);
      };
      window.addEventListener('pointermove', move);
      window.addEventListener('pointerup', end);
      window.addEventListener('pointercancel', end);
    });
    return handle;
  }
}
