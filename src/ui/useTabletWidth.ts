import { useWindowDimensions } from 'react-native';

/** Shorter side of the window in the tablet design. */
const DESIGN_WIDTH = 810;

/** Enlarges a width of the tablet design for larger windows. Limit it with `maxWidth: '100%'` for smaller ones. */
export function useTabletWidth(size: number) {
  const { width, height } = useWindowDimensions();
  return size * Math.max(1, Math.min(width, height) / DESIGN_WIDTH);
}
