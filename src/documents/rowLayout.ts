import { isTablet } from '@/platform/platformInfo';

// Fixed sizes, so that lists don't have to measure their rows.

/** Space below each row. */
export const ROW_GAP = 8;

export const DOCUMENT_ENTRY_HEIGHT = 63;

export const TILE_PADDING = 10;
const TILE_TEXTS = 52;

export const tileThumbnailHeight = (widthItem: number) => Math.round((widthItem * 72) / (isTablet() ? 218 : 160));

export const documentTileHeight = (widthItem: number) => 2 * TILE_PADDING + tileThumbnailHeight(widthItem) + TILE_TEXTS;
