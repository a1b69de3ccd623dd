/*
 * Checks that bookmarks on screen stay correct when a page is deleted and the app's updated list
 * arrives afterwards. Keys of the app's list are 1-based, those of the expected result 0-based.
 */
import { pageIndexAfter } from '@/xfdf/pageSteps';
import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';
import { Bookmarks } from './Bookmarks';

/**
 * Entries carry no email, so a single one counts as the user's own.
 */
const listOf = (pages: Record<number, string>) =>
  JSON.stringify(Object.entries(pages).map(([page, message]) => ({ page: Number(page), bookmark: [{ message }] })));

it('moves bookmarks only once for a deleted page, even if the app then sends a new list', () => {
  const properties = new Signal({ bookmarkLists: listOf({ 1: 'Start', 2: 'Terms', 5: 'End' }) });
  const bridge = { properties, emit: jest.fn() } as unknown as AppBridge;
  const document = { pages: { value: [] } } as unknown as OpenDocument;
  const bookmarks = new Bookmarks(bridge, document, { user: 'maya@example.com' } as Permissions);
  properties.value = { ...properties.value };
  // This bookmark isn't in the app's list yet.
  bookmarks.toggle([6]);
  // Index 1 disappears, 4 becomes 3 and 6 becomes 5, also in the remembered app list.
  bookmarks.renumber((page) => pageIndexAfter({ kind: 'delete', indexes: [1] }, page));
  // This equals the remembered list after renumbering, so nothing changes and the unlisted
  // bookmark at 5 survives.
  properties.value = { bookmarkLists: listOf({ 1: 'Start', 4: 'End' }) };
  expect(Object.fromEntries(bookmarks.pages.value)).toEqual({ 0: 'Start', 3: 'End', 5: '' });
});
