/*
 * Renders the buttons for searching, bookmarking and, on iOS, opening the outline and the pages.
 * The bookmark button follows the current page, so it changes while the user scrolls through the
 * document.
 */
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { AppBridge } from '../bridge/AppBridge';
import type { Viewport } from '../view/Viewport';
import { IconButton } from './IconButton';
import type { Panels } from './Panels';
import { useSignal } from './useSignal';

export interface ViewToolsProps {
  bridge: AppBridge;
  viewport: Viewport;
  bookmarks: Bookmarks;
  panels: Panels;
}

export function ViewTools({ bridge, viewport, bookmarks, panels }: ViewToolsProps) {
  const page = useSignal(viewport.currentPage);
  const bookmarked = useSignal(bookmarks.pages);
  // The value isn't needed, only the new render when the properties change. `isAvailable` and
  // `platform` below are plain values that don't cause one themselves.
  useSignal(bridge.properties);
  const isBookmarked = bookmarked.has(page);
  return (
    <>
      <IconButton icon="search" label="Search" onPress={() => panels.open('search')} />
      {bookmarks.isAvailable && (
        <IconButton
          icon={isBookmarked ? 'bookmarked' : 'bookmark'}
          label={isBookmarked ? 'Remove bookmark' : 'Bookmark this page'}
          isSelected={isBookmarked}
          onPress={() => bookmarks.toggle([page])}
        />
      )}
      {bridge.platform === 'ios' && <ListButtons panels={panels} />}
    </>
  );
}

/**
 * Both buttons read the same signal, which holds one open panel, so at most one of them looks
 * selected.
 */
export function ListButtons({ panels }: { panels: Panels }) {
  const open = useSignal(panels.current);
  return (
    <>
      <IconButton icon="outline" label="Outline" isSelected={open === 'lists'} onPress={() => panels.toggle('lists')} />
      <IconButton
        icon="thumbnails"
        label="Pages"
        isSelected={open === 'pages'}
        onPress={() => panels.toggle('pages')}
      />
    </>
  );
}
