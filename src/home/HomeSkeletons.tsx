/*
 * Draws grey placeholders with the measures of the home header and its tabs, so that the real
 * content can replace them without a jump.
 */
import { memo } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { DOCUMENT_FILTER_HEIGHT, HEADER_HEIGHT, MARGIN_TOP_DOCUMENT_FILTER_HEIGHT } from '@/documents/homeLayout';
import { isTablet } from '@/platform/platformInfo';
import { fakeListDataSkeleton } from '@/ui/components/fakeListDataSkeleton';
import { Skeleton } from '@/ui/components/Skeleton';

/**
 * Top offset that centres a shape in the header: half of the height that the shape leaves free.
 */
const centred = (height: number) => (HEADER_HEIGHT - height) / 2;

/** Placeholder for the header bar until a workspace is selected. */
export const SkeletonHomeHeader = memo(function SkeletonHomeHeader() {
  const { width } = useWindowDimensions();
  // The three right-hand shapes are placed from the right edge: 24 of padding and 44 of avatar
  // give 68, another 12 of gap and 24 of icon give 104, and the same again gives 140.
  return (
    <Skeleton
      width={width}
      height={HEADER_HEIGHT}
      shapes={[
        { x: 24, y: centred(32), width: 154, height: 32 },
        { x: width - 140, y: centred(24), width: 24, height: 24 },
        { x: width - 104, y: centred(24), width: 24, height: 24 },
        { x: width - 68, y: centred(44), width: 44, height: 44, radius: 22 },
      ]}
    />
  );
});

/**
 * Computed once when the module loads, as are the styles below, so neither follows a later change
 * of the window.
 */
const tabWidth = isTablet() ? 112 : 95;

export const SkeletonDocumentTabBar = memo(function SkeletonDocumentTabBar() {
  return (
    <Skeleton
      width={tabWidth}
      height={DOCUMENT_FILTER_HEIGHT}
      shapes={[{ x: 0, y: (DOCUMENT_FILTER_HEIGHT - 20) / 2 - 6, width: tabWidth, height: isTablet() ? 24 : 20 }]}
      style={styles.tab}
    />
  );
});

/**
 * The horizontal ScrollView lets the placeholders run past the screen edge instead of squeezing
 * them, and disabled scrolling keeps them still.
 */
export const SkeletonTabStrip = () => (
  <ScrollView horizontal scrollEnabled={false} showsHorizontalScrollIndicator={false} style={styles.strip}>
    {fakeListDataSkeleton.map((id) => (
      <SkeletonDocumentTabBar key={id} />
    ))}
  </ScrollView>
);

/**
 * A ScrollView grows by default; flexGrow 0 keeps the strip as high as its tabs.
 */
const styles = StyleSheet.create({
  strip: { flexGrow: 0, paddingLeft: 24 },
  tab: { marginTop: MARGIN_TOP_DOCUMENT_FILTER_HEIGHT, marginRight: isTablet() ? 46 : 12 },
});
