/*
 * Works out how many columns a document list has and how wide each item is, following the window's
 * size.
 */
import { useWindowDimensions } from 'react-native';
import { isTablet } from '@/platform/platformInfo';

/** Narrower tablet windows show as many columns as a phone. */
const TABLET_WIDTH = 600;

function countColumns(isGrid: boolean, { width, height }: { width: number; height: number }) {
  if (!isGrid) return 1;
  if (!isTablet() || width < TABLET_WIDTH) return 2;
  return width > height ? 4 : 3;
}

export function useDocumentColumns(isGrid: boolean) {
  const window = useWindowDimensions();
  const numColumns = countColumns(isGrid, window);
  // Subtracts 48 in total and 32 between columns. A phone grid 390 wide has 2 columns of (390 - 48
  // - 32) / 2 = 155.
  return { numColumns, widthItem: (window.width - 48 - (numColumns - 1) * 32) / numColumns };
}
