/*
 * Shows the uploads in a bottom sheet with two positions: at index 0 the header alone is visible,
 * at index 1 the list too. The parent passes in a count, which sets the height, and a flag that
 * collapses the sheet when the uploads are done. Entries and actions reach the header and the list
 * through UploadingContext instead. A tap on the header moves the sheet between both positions,
 * while the list scrolls after the current upload with a short delay.
 */
import GorhomSheet, {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  BottomSheetFlatList,
  type BottomSheetFlatListMethods,
  useBottomSheet,
  useBottomSheetInternal,
} from '@gorhom/bottom-sheet';
import { memo, useCallback, useContext, useEffect, useMemo, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { SheetPanel } from '@/ui/components/SheetPanel';
import { Colors } from '@/ui/theme/colors';
import { Shadows } from '@/ui/theme/shadows';
import { UploadingContext } from './UploadingContext';
import { HEIGHT_UPLOAD_HEADER, UploadingHeader } from './UploadingHeader';
import { UPLOAD_HEIGHT_ITEM, UploadingItem } from './UploadingItem';
import type { UploadEntry } from './uploadQueue';

/**
 * Used for the drawn separator, the row offsets and the sheet height. These must agree, or
 * scrolling to an index would miss its row.
 */
const SEPARATOR = 16;
/**
 * Equals the vertical padding of styles.list, 16 above and 24 below. Change them together.
 */
const SPACE_AROUND_LIST = 40;
/** The list scrolls to the current upload only every few files. Otherwise it would jump with each one. */
const FOLLOWED_STEP = 3;
const SCROLL_DELAY_MS = 500;

/**
 * Fades in between index 0 and 1. A press on it collapses the sheet to the header instead of
 * closing it.
 */
const Backdrop = (props: BottomSheetBackdropProps) => (
  <BottomSheetBackdrop
    {...props}
    appearsOnIndex={1}
    disappearsOnIndex={0}
    opacity={0.1}
    pressBehavior="collapse"
    accessibilityLabel="Collapse uploads"
    accessibilityHint=""
  />
);

/** Defined outside of the sheet: a new component type with each progress event would cancel a tap in progress. */
function Header() {
  const { entries, clearAllStack } = useContext(UploadingContext);
  const { snapToIndex, animatedIndex } = useBottomSheet();
  const { animatedAnimationState } = useBottomSheetInternal();
  const toggle = useCallback(() => {
    // During the animation, a tap reverses it.
    const { nextIndex = animatedIndex.value } = animatedAnimationState.value;
    // While the sheet moves, nextIndex is its target, otherwise the current position counts. That
    // position can be a fraction, hence the comparison with 0.5.
    snapToIndex(nextIndex > 0.5 ? 0 : 1);
  }, [snapToIndex, animatedIndex, animatedAnimationState]);
  return <UploadingHeader entries={entries} handleClickHeader={toggle} onClose={clearAllStack} />;
}

const Separator = () => <View style={styles.separator} />;

const readId = ({ file }: UploadEntry) => file.id;
/**
 * Fixed row heights let the list jump to rows that haven't been rendered yet. Row 2 starts after
 * two rows and two separators.
 */
const getItemLayout = (_: unknown, index: number) => ({
  length: UPLOAD_HEIGHT_ITEM,
  offset: index * (UPLOAD_HEIGHT_ITEM + SEPARATOR),
  index,
});

function UploadingList() {
  const { entries, documentIndexUploading, removeFileFromStack } = useContext(UploadingContext);
  const list = useRef<BottomSheetFlatListMethods>(null);

  // Is -1 if nothing failed, which leaves the list where it is.
  const firstFailure = entries.findIndex(({ state }) => state === 'failed');
  // Rounds down to a multiple of 3: uploads 6, 7 and 8 all give 6, so the effect below runs once
  // for them. An index equal to the number of entries means that none is left, and the list then
  // goes to the first failure.
  const followed =
    documentIndexUploading < entries.length
      ? documentIndexUploading - (documentIndexUploading % FOLLOWED_STEP)
      : firstFailure;
  // The timer below belongs to an older render. Through this ref it reads the newest target
  // instead of the one from when it started.
  const nextIndex = useRef(followed);
  nextIndex.current = followed;
  const shownIndex = useRef(0);
  const isFollowing = useRef(false);
  useEffect(() => {
    // Small files finish within the delay. They must neither cancel the scrolling nor start another.
    if (followed < 0 || isFollowing.current) return;
    isFollowing.current = true;
    setTimeout(() => {
      isFollowing.current = false;
      const index = nextIndex.current;
      // The target can turn to -1 during the delay, when the last upload succeeds. The list would
      // throw on a negative index.
      if (index < 0) return;
      // Longer distances aren't animated.
      list.current?.scrollToIndex({ index, animated: Math.abs(index - shownIndex.current) <= 2 * FOLLOWED_STEP });
      shownIndex.current = index;
    }, SCROLL_DELAY_MS);
  }, [followed]);

  const renderItem = useCallback(
    ({ item }: { item: UploadEntry }) => <UploadingItem entry={item} onRemove={removeFileFromStack} />,
    [removeFileFromStack],
  );

  return (
    <BottomSheetFlatList
      ref={list}
      data={entries}
      keyExtractor={readId}
      renderItem={renderItem}
      getItemLayout={getItemLayout}
      ItemSeparatorComponent={Separator}
      contentContainerStyle={styles.list}
      showsVerticalScrollIndicator={false}
      windowSize={3}
      bounces={false}
    />
  );
}

interface UploadingSheetProps {
  count: number;
  isAllDone: boolean;
}

/**
 * Memoized, because every render would reattach the gesture handlers. Header and list subscribe to the uploads
 * themselves.
 */
export const UploadingSheet = memo(function UploadingSheet({ count, isAllDone }: UploadingSheetProps) {
  const sheet = useRef<GorhomSheet>(null);
  const { height } = useWindowDimensions();

  const snapPoints = useMemo(() => {
    // For 3 files this is the header, 40, and three rows with 16 each, minus 1. Beyond half of the
    // window height the sheet stops growing and the list scrolls.
    const whole = HEIGHT_UPLOAD_HEADER + SPACE_AROUND_LIST + count * (UPLOAD_HEIGHT_ITEM + SEPARATOR) - 1;
    return [HEIGHT_UPLOAD_HEADER, Math.min(whole, height / 2)];
  }, [count, height]);

  // Runs when the flag changes, not with later renders, so the user can open the finished list
  // again with a tap on the header.
  useEffect(() => {
    if (isAllDone) sheet.current?.snapToIndex(0);
  }, [isAllDone]);

  return (
    <GorhomSheet
      ref={sheet}
      index={1}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
      enableHandlePanningGesture={!isAllDone}
      handleComponent={Header}
      backdropComponent={Backdrop}
      backgroundComponent={SheetPanel}
      backgroundStyle={styles.panel}
      accessible={false}
      accessibilityRole="none"
    >
      <UploadingList />
    </GorhomSheet>
  );
});

const styles = StyleSheet.create({
  panel: {
    borderRadius: 0,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: Colors.WHITE,
    ...Shadows.darkShadow,
    // Without this, the elevation of the shadow would put the panel above its children.
    zIndex: 0,
  },
  separator: { height: SEPARATOR },
  list: { paddingTop: 16, paddingBottom: 24, paddingHorizontal: 24 },
});
