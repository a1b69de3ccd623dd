import type { PageFacts } from '../engine/protocol';
import { Signal } from '../Signal';
import type { PageTexts } from '../text/PageTexts';
import type { ReadingText } from '../text/readingText';
import { characterNear, charactersBetween, isOnText, linesBetween, wordAround, wordsBetween } from '../text/textRuns';
import type { Gesture, Hand } from '../tools/Tool';
import { turnedSize } from '../view/layout';
import type { PageLayers } from '../view/PageLayers';
import { applyToBox, type Point, seenFromPage } from '../view/pageSpace';
import type { Viewport } from '../view/Viewport';

interface Range {
  page: PageFacts;
  pageIndex: number;
  text: ReadingText;
  first: number;
  last: number;
}

/** The selected words, with handles for fingers. */
export class TextSelection {
  readonly range = new Signal<Range | undefined>(undefined);
  private layer?: HTMLElement;

  constructor(
    private readonly texts: PageTexts,
    private readonly layers: PageLayers,
    private readonly viewport: Viewport,
  ) {
    layers.onMount(({ page }) => {
      if (this.range.value?.page.key === page.key) this.draw();
    });
  }

  get words(): string {
    const range = this.range.value;
    return range ? wordsBetween(range.text, range.first, range.last).trim() : '';
  }

  clear() {
    this.layer?.remove();
    this.layer = undefined;
    this.range.value = undefined;
  }

  /** Selects the word under the finger; moving on takes more. */
  beginWord({ page, pageIndex, point, pixelsPerPoint }: Hand): Gesture {
    let latest = point;
    let word: [number, number] | undefined;
    const extend = () => {
      const text = this.texts.peek(page.key);
      if (!text || !word) return;
      const end = characterNear(text, latest);
      const other = end < word[0] || end > word[1] ? wordAround(text, end) : word;
      this.set({ page, pageIndex, text, first: Math.min(word[0], other[0]), last: Math.max(word[1], other[1]) });
    };
    this.texts.read(page.key, pageIndex).then(
      (text) => {
        if (!isOnText(text, point, 12 / pixelsPerPoint)) return;
        word = wordAround(text, characterNear(text, point));
        extend();
      },
      () => undefined,
    );
    return this.following((hand) => {
      latest = hand.point;
      extend();
    });
  }

  /** The mouse selects letter by letter. */
  beginLetters({ page, pageIndex, point }: Hand): Gesture {
    this.clear();
    const select = async (to: Point) => {
      const text = this.texts.peek(page.key) ?? (await this.texts.read(page.key, pageIndex));
      const passed = charactersBetween(text, point, to);
      if (passed) this.set({ page, pageIndex, text, first: passed[0], last: passed[1] });
      else this.clear();
    };
    return this.following((hand) => void select(hand.point).catch(() => undefined));
  }

  private following(follow: (hand: Hand) => void): Gesture {
    return { move: (hands) => follow(hands[hands.length - 1]), end: follow, cancel: () => undefined };
  }

  private set(range: Range) {
    this.range.value = range;
    this.draw();
  }

  private draw() {
    this.layer?.remove();
    const range = this.range.value;
    const holder = range && this.layers.elementOf(range.page.key);
    if (!range || !holder) return;
    const { page, text, first, last } = range;
    const { width, height } = turnedSize(page);
    this.layer = document.createElement('div');
    this.layer.className = 'text-selection';
    const lines = linesBetween(text, first, last).map((line) => applyToBox(seenFromPage(page), line));
    for (const [left, top, right, bottom] of lines) {
      const element = document.createElement('div');
      element.style.cssText = `left:${(left / width) * 100}%;top:${(top / height) * 100}%;width:${((right - left) / width) * 100}%;height:${((bottom - top) / height) * 100}%`;
      this.layer.append(element);
    }
    if (lines.length > 0) {
      const [start, end] = [lines[0], lines[lines.length - 1]];
      this.addHandle(range, 'first', start[0] / width, start[1] / height);
      this.addHandle(range, 'last', end[2] / width, end[3] / height);
    }
    holder.append(this.layer);
  }

  private addHandle({ pageIndex }: Range, side: 'first' | 'last', x: number, y: number) {
    const handle = document.createElement('div');
    handle.className = `text-handle is-${side}`;
    handle.style.left = `${x * 100}%`;
    handle.style.top = `${y * 100}%`;
    handle.addEventListener('pointerdown', (event) => {
      event.stopPropagation();
      const move = (moved: PointerEvent) => {
        const range = this.range.value;
        if (!range) return;
        const point = this.viewport.pointOnPage(pageIndex, this.viewport.pointOf(moved));
        const found = characterNear(range.text, point);
        if (found < 0) return;
        const next = side === 'first' ? { first: Math.min(found, range.last) } : { last: Math.max(found, range.first) };
        this.set({ ...range, ...next });
      };
      // The handle is drawn anew at every step, so the window listens.
      const end = () => {
        window.removeEventListener('pointermove', move);
        window.removeEventListener('pointerup', end);
        window.removeEventListener('pointercancel', end);
      };
      window.addEventListener('pointermove', move);
      window.addEventListener('pointerup', end);
      window.addEventListener('pointercancel', end);
    });
    this.layer?.append(handle);
  }
}
