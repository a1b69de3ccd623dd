import { useWindowDimensions } from 'react-native';
import { isTablet } from '@/platform/platformInfo';

function countColumns(isGrid: boolean, isLandscape: boolean) {
  if (!isGrid) return 1;
  if (!isTablet()) return 2;
  return isLandscape ? 4 : 3;
}

export function useDocumentColumns(isGrid: boolean) {
  const { width, height } = useWindowDimensions();
  const numColumns = countColumns(isGrid, width > height);
  return { numColumns, widthItem: (width - 48 - (numColumns - 1) * 32) / numColumns };
}
