import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';

interface PageEntry {
  /** From 1. */
  page: number;
  bookmark?: { email?: string; message?: string }[];
}

/** Page index to the name that the user gave the page. */
type BookmarkedPages = ReadonlyMap<number, string>;

function readBookmarks(text: string | undefined): PageEntry[] {
  try {
    const list: unknown = JSON.parse(text || '[]');
    return Array.isArray(list) ? list.filter((entry) => Number.isInteger(entry?.page)) : [];
  } catch {
    return [];
  }
}

/** The user's own bookmarks. The app keeps them; here they are shown, also before it has answered. */
export class Bookmarks {
  readonly pages = new Signal<BookmarkedPages>(new Map());
  private given: BookmarkedPages = new Map();

  constructor(
    private readonly bridge: AppBridge,
    private readonly document: OpenDocument,
    private readonly permissions: Permissions,
  ) {
    bridge.properties.watch(({ bookmarkLists }) => this.applyBookmarks(bookmarkLists));
  }

  /** Bookmarks belong to an account. */
  get isAvailable() {
    const { disabledElements = [] } = this.bridge.properties.value;
    return !this.permissions.isGuest && !disabledElements.includes('userBookmarkListButton');
  }

  /** Only what changed between two lists: bookmarks that came in other ways aren't in them and stay. */
  private applyBookmarks(text: string | undefined) {
    const next = new Map(readBookmarks(text).map((entry) => [entry.page - 1, this.messageIn(entry) ?? '']));
    const pages = new Map(this.pages.value);
    for (const page of this.given.keys()) if (!next.has(page)) pages.delete(page);
    for (const [page, message] of next) if (this.given.get(page) !== message) pages.set(page, message);
    this.given = next;
    this.pages.value = pages;
  }

  private messageIn({ bookmark = [] }: PageEntry) {
    const own = bookmark.find(({ email }) => email?.toLowerCase() === this.permissions.user.toLowerCase());
    return (own ?? (bookmark.length === 1 && !bookmark[0].email ? bookmark[0] : undefined))?.message;
  }

  /** Takes the bookmarks off when all pages have one, else adds those that are missing. */
  toggle(pages: number[]) {
    const missing = pages.filter((page) => !this.pages.value.has(page));
    const isAdding = missing.length > 0;
    const changed = isAdding ? missing : pages;
    const next = new Map(this.pages.value);
    for (const page of changed) {
      if (isAdding) next.set(page, '');
      else next.delete(page);
    }
    this.pages.value = next;
    this.bridge.emit('onUserBookmarkEvent', {
      onUserBookmarkEventType: isAdding ? 'onUserBookmarkAddPage' : 'onUserBookmarkRemovePage',
      pageNumbers: changed.map((page) => page + 1),
      totalPages: this.document.pages.value.length,
      byPassTitleInputPopUp: false,
    });
  }

  show(entryText: string) {
    const [entry] = readBookmarks(`[${entryText}]`);
    const message = entry && this.messageIn(entry);
    if (!entry || message === undefined) return;
    this.pages.value = new Map(this.pages.value).set(entry.page - 1, message);
  }

  discard(pageNumber: number) {
    const pages = new Map(this.pages.value);
    if (pages.delete(pageNumber - 1)) this.pages.value = pages;
  }

  /** Pages moved: `place` gives the new number of a page, or nothing where it is gone. */
  renumber(place: (page: number) => number | undefined) {
    const moved = (pages: BookmarkedPages) =>
      new Map(
        [...pages].flatMap(([page, message]): [number, string][] => {
          const next = place(page);
          return next === undefined ? [] : [[next, message]];
        }),
      );
    this.given = moved(this.given);
    this.pages.value = moved(this.pages.value);
  }
}
