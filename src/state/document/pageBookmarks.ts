import type { PageBookmark } from '../records';

export interface BookmarkChange {
  email: string;
  /** From 1. */
  page: number;
  /** Empty when the bookmark goes. */
  message: string;
}

const read = (text: string | null | undefined): PageBookmark[] => (text ? JSON.parse(text) : []);

const isOnPage = (entry: PageBookmark, page: number) => Number(entry.page ?? 0) === page;

const isBookmarkedBy = (entries: PageBookmark[], { email, page }: BookmarkChange) =>
  entries.some((entry) => isOnPage(entry, page) && entry.bookmark.some((item) => item.email === email));

/** Colleagues' bookmarks of the page stay. */
const remove = (entries: PageBookmark[], { email, page }: BookmarkChange) =>
  entries
    .map((entry) =>
      isOnPage(entry, page) ? { ...entry, bookmark: entry.bookmark.filter((item) => item.email !== email) } : entry,
    )
    .filter((entry) => entry.bookmark.length > 0);

function add(entries: PageBookmark[], { email, page, message }: BookmarkChange): PageBookmark[] {
  const own = { email, message };
  const shared = entries.find((entry) => isOnPage(entry, page));
  if (!shared) return [...entries, { bookmark: [own], page }];
  return entries.map((entry) => (entry === shared ? { ...entry, bookmark: [...entry.bookmark, own] } : entry));
}

const toggle = (entries: PageBookmark[], change: BookmarkChange) => {
  if (isBookmarkedBy(entries, change)) return remove(entries, change);
  return change.message ? add(entries, change) : entries;
};

export const toggleBookmarks = (text: string | null | undefined, changes: BookmarkChange[]) =>
  JSON.stringify(changes.reduce(toggle, read(text)));

/** The same pages with what the authors have on them now. */
export function readBookmarks(text: string | null | undefined, changes: BookmarkChange[]): BookmarkChange[] {
  const entries = read(text);
  const messageOf = ({ email, page }: BookmarkChange) =>
    entries
      .filter((entry) => isOnPage(entry, page))
      .flatMap(({ bookmark }) => bookmark)
      .find((item) => item.email === email)?.message;
  return changes.map((change) => ({ ...change, message: messageOf(change) ?? '' }));
}

export const replaceBookmarks = (text: string | null | undefined, changes: BookmarkChange[]) =>
  toggleBookmarks(JSON.stringify(changes.reduce(remove, read(text))), changes);

export const removeBookmarks = (text: string | null | undefined, changes: BookmarkChange[]) =>
  text ? JSON.stringify(changes.reduce(remove, read(text))) : text;
