import type { EngineClient } from '../engine/EngineClient';
import { inReadingDirection, type ReadingText } from './readingText';

const maxCached = 30;

export const unreadableText = 'The text of this page could not be read';

/** Loads the text of pages when it is first needed, and caches it for the last ones. */
export class PageTexts {
  private readonly texts = new Map<number, Promise<ReadingText>>();
  private readonly ready = new Map<number, ReadingText>();

  constructor(private readonly engine: EngineClient) {}

  /** Cached by `pageKey`, which stays the same when pages move. */
  read(pageKey: number, pageIndex: number): Promise<ReadingText> {
    const known = this.texts.get(pageKey);
    if (known) return known;
    const text = this.engine.readPageText(pageIndex).then(inReadingDirection);
    this.texts.set(pageKey, text);
    text.then(
      (content) => this.keep(pageKey, content),
      () => this.texts.delete(pageKey),
    );
    return text;
  }

  /** Returns the text without waiting, for use while the pointer moves. Undefined if it isn't loaded. */
  peek(pageKey: number): ReadingText | undefined {
    return this.ready.get(pageKey);
  }

  private keep(pageKey: number, content: ReadingText) {
    this.ready.set(pageKey, content);
    const [oldest] = this.texts.keys();
    if (this.texts.size <= maxCached || oldest === pageKey) return;
    this.texts.delete(oldest);
    this.ready.delete(oldest);
  }

  clear() {
    this.texts.clear();
    this.ready.clear();
  }
}
