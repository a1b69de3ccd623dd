import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';

interface PageEntry {
  /** 1-based page number. */
  page: number;
  bookmark?: { email?: string; message?: string }[];
}

/** Maps a page index to the bookmark's name. */
type BookmarkedPages = ReadonlyMap<number, string>;

function readBookmarks(text: string | undefined): PageEntry[] {
  try {
    const list: unknown = JSON.parse(text || '[]');
    return Array.isArray(list) ? list.filter((entry) => Number.isInteger(entry?.page)) : [];
  } catch {
    return [];
  }
}

/** The user's bookmarks. The app stores them; changes are shown here before it confirms them. */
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

  /** Bookmarks are stored in the user's account, so guests have none. */
  get isAvailable() {
    const { disabledElements = [] } = this.bridge.properties.value;
    return !this.permissions.isGuest && !disabledElements.includes('userBookmarkListButton');
  }

  /** Applies only the changes since the app's previous list, which may lack bookmarks that were just added here. */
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

  /** Removes the bookmarks if all the pages have one. Otherwise adds the missing ones. */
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

  /**
   * Updates the page indexes after a page change. `indexAfter` returns the new index, or undefined if the page was
   * deleted.
   */
  renumber(indexAfter: (page: number) => number | undefined) {
    const moved = (pages: BookmarkedPages) =>
      new Map(
        [...pages].flatMap(([page, message]): [number, string][] => {
          const next = indexAfter(page);
          return next === undefined ? [] : [[next, message]];
        }),
      );
    this.given = moved(this.given);
    this.pages.value = moved(this.pages.value);
  }
}
