import type { PageBookmark } from '../records';

export interface BookmarkChange {
  email: string;
  /** From 1. */
  page: number;
  /** Empty if the bookmark was removed. */
  message: string;
}

type Text = string | undefined;

/** Parses the bookmarks, which are stored as JSON. Returns an empty list if the text is invalid. */
export function listBookmarks(text: Text): PageBookmark[] {
  try {
    const entries: unknown = JSON.parse(text || '[]');
    return Array.isArray(entries) ? entries.filter((entry) => Array.isArray(entry?.bookmark)) : [];
  } catch {
    return [];
  }
}

const pageOf = ({ page }: PageBookmark) => Number(page ?? 0);
const withoutEmpty = (entries: PageBookmark[]) => entries.filter(({ bookmark }) => bookmark.length > 0);

/** Only changes this user's bookmark on the page. */
function set(entries: PageBookmark[], { email, page, message }: BookmarkChange): PageBookmark[] {
  const entry = entries.find((each) => pageOf(each) === page) ?? { page, bookmark: [] };
  const others = entry.bookmark.filter((item) => item.email !== email);
  const changed = { ...entry, bookmark: message ? [...others, { email, message }] : others };
  return entries.includes(entry) ? entries.map((each) => (each === entry ? changed : each)) : [...entries, changed];
}

export const withBookmarks = (text: Text, changes: BookmarkChange[]) =>
  JSON.stringify(withoutEmpty(changes.reduce(set, listBookmarks(text))));

/** Returns this user's bookmarks only, or an empty string if the document has no bookmarks at all. */
export const ownBookmarks = (text: Text, email?: string) =>
  text?.trim()
    ? JSON.stringify(
        withoutEmpty(
          listBookmarks(text).map((entry) => ({
            ...entry,
            bookmark: entry.bookmark.filter((item) => item.email === email),
          })),
        ),
      )
    : '';

/** Returns the current bookmarks of the same users and pages. */
export const readBookmarks = (text: Text, places: Omit<BookmarkChange, 'message'>[]): BookmarkChange[] =>
  places.map(({ email, page }) => {
    const items = listBookmarks(text).find((entry) => pageOf(entry) === page)?.bookmark;
    return { email, page, message: items?.find((item) => item.email === email)?.message ?? '' };
  });

/** Moves bookmarks after a page change. `mapPageIndex` returns undefined for deleted pages. */
export const moveBookmarks = (text: Text, mapPageIndex: (index: number) => number | undefined) =>
  text &&
  JSON.stringify(
    listBookmarks(text).flatMap((entry) => {
      const pageIndex = mapPageIndex(pageOf(entry) - 1);
      return pageIndex === undefined ? [] : [{ ...entry, page: pageIndex + 1 }];
    }),
  );
