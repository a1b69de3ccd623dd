import type { PageBookmark } from '../records';

export interface BookmarkChange {
  email: string;
  /** From 1. */
  page: number;
  /** Empty when the bookmark goes. */
  message: string;
}

type Text = string | null | undefined;

/** Bookmarks are kept as text; what can't be read holds none. */
export function listBookmarks(text: Text): PageBookmark[] {
  try {
    const entries: unknown = JSON.parse(text || '[]');
    return Array.isArray(entries) ? entries : [];
  } catch {
    return [];
  }
}

const pageOf = ({ page }: PageBookmark) => Number(page ?? 0);
const withoutEmpty = (entries: PageBookmark[]) => entries.filter(({ bookmark }) => bookmark.length > 0);

/** Touches only the person's own bookmark of the page. */
function set(entries: PageBookmark[], { email, page, message }: BookmarkChange): PageBookmark[] {
  const entry = entries.find((each) => pageOf(each) === page) ?? { page, bookmark: [] };
  const others = entry.bookmark.filter((item) => item.email !== email);
  const changed = { ...entry, bookmark: message ? [...others, { email, message }] : others };
  return entries.includes(entry) ? entries.map((each) => (each === entry ? changed : each)) : [...entries, changed];
}

export const withBookmarks = (text: Text, changes: BookmarkChange[]) =>
  JSON.stringify(withoutEmpty(changes.reduce(set, listBookmarks(text))));

/** The empty text where nobody has any. */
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

/** The same pages with what the authors have on them now. */
export const readBookmarks = (text: Text, changes: BookmarkChange[]): BookmarkChange[] =>
  changes.map(({ email, page }) => {
    const items = listBookmarks(text).find((entry) => pageOf(entry) === page)?.bookmark;
    return { email, page, message: items?.find((item) => item.email === email)?.message ?? '' };
  });

/** `placeOf` gives the new place of a page, from 0, or nothing where it is gone. */
export const moveBookmarks = (text: Text, placeOf: (index: number) => number | undefined) =>
  text &&
  JSON.stringify(
    listBookmarks(text).flatMap((entry) => {
      const place = placeOf(pageOf(entry) - 1);
      return place === undefined ? [] : [{ ...entry, page: place + 1 }];
    }),
  );
