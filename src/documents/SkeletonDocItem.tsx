/*
 * Draws the placeholder for one document, shaped like a list entry or a grid tile depending on the
 * layout. Entries use fixed shapes, whereas those of a tile are computed from the column width.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { DocListType } from '@/state/document/documentEnums';
import { Skeleton, type SkeletonShape } from '@/ui/components/Skeleton';
import { Colors } from '@/ui/theme/colors';

interface SkeletonDocItemProps {
  index: number;
  docListType: DocListType;
  widthItem: number;
}

/**
 * Made for the entry height of 60: the square of 44 has 8 above and below it.
 */
const entryShapes: SkeletonShape[] = [
  { x: 0, y: 8, width: 44, height: 44 },
  { x: 56, y: 12, width: isTablet() ? 486 : 222, height: 14 },
  { x: 56, y: 36, width: isTablet() ? 226 : 117, height: 14 },
];

function tileShapes(width: number, height: number, x: number): SkeletonShape[] {
  return [
    { x, y: 8, width, height },
    { x, y: height + 20, width: width - 40, height: 16 },
    { x, y: height + 45, width: (width - 16) / 2, height: 16 },
  ];
}

export const SkeletonDocItem = memo(function SkeletonDocItem({ index, docListType, widthItem }: SkeletonDocItemProps) {
  if (docListType !== DocListType.Grid) return <Skeleton width={widthItem} height={60} shapes={entryShapes} />;
  // Keeps the picture at a ratio of 160 to 72. A `widthItem` of 176 gives a height of 72 and a
  // tile of 144, in which the last bar ends at 72 + 45 + 16 = 133.
  const height = ((widthItem - 16) / 160) * 72;
  return (
    <Skeleton
      width={widthItem + 16}
      height={72 + height}
      shapes={tileShapes(widthItem, height, index % 2 ? 4 : 0)}
      style={styles.tile}
    />
  );
});

const styles = StyleSheet.create({
  tile: { borderColor: Colors.NEUTRAL_20, marginRight: isTablet() ? 16 : 12 },
});
