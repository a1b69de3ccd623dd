import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TAB_BAR_HEIGHT } from '@/ui/components/tabBarHeight';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { motionTime, nativeDriver } from '@/ui/theme/motion';
import { Shadows } from '@/ui/theme/shadows';
import { useMultiSelect } from './useMultiSelect';

const HIDDEN_OFFSET = 250;
const SLIDE_DURATION = 250;

/** Drawn until it has slid away. */
function useSlide(isVisible: boolean) {
  const [isDrawn, setIsDrawn] = useState(isVisible);
  const [offset] = useState(() => new Animated.Value(HIDDEN_OFFSET));
  if (isVisible && !isDrawn) setIsDrawn(true);
  useEffect(() => {
    Animated.timing(offset, {
      toValue: isVisible ? 0 : HIDDEN_OFFSET,
      duration: motionTime(SLIDE_DURATION),
      useNativeDriver: nativeDriver,
    }).start(({ finished }) => finished && !isVisible && setIsDrawn(false));
  }, [isVisible, offset]);
  return { isDrawn, offset };
}

/** Takes the place of the tab bar while documents are being selected. */
export function MultipleDeleteBottomSheet() {
  const { isMultipleMode, count, areAllSelected, toggleAll, canMove, move, remove } = useMultiSelect();
  const { isDrawn, offset } = useSlide(isMultipleMode);
  const { bottom } = useSafeAreaInsets();
  if (!isDrawn) return null;
  return (
    <Animated.View
      accessibilityRole="toolbar"
      style={[
        styles.bar,
        { height: TAB_BAR_HEIGHT + bottom, paddingBottom: bottom },
        { transform: [{ translateY: offset }] },
      ]}
    >
      <ScaleTouchable onPress={toggleAll}>
        <Text type="body2_medium" color={Colors.SECONDARY_100}>
          {areAllSelected ? 'Deselect All' : 'Select All'}
        </Text>
      </ScaleTouchable>
      <View style={styles.separator} />
      <Text accessibilityLiveRegion="polite" style={styles.count}>
        {`${count} Selected`}
      </Text>
      {canMove && (
        <ScaleTouchable accessibilityLabel="Move" disabled={count === 0} onPress={move} style={styles.move}>
          <Icon name="basic-move" color={Colors.NEUTRAL_80} />
        </ScaleTouchable>
      )}
      <ScaleTouchable accessibilityLabel="Delete" disabled={count === 0} onPress={remove}>
        <Icon name="basic-trash" color={Colors.NEUTRAL_80} />
      </ScaleTouchable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: {
    ...Shadows.darkShadow,
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 24,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: Colors.WHITE,
  },
  separator: { width: 1, height: 16, marginHorizontal: 12, backgroundColor: Colors.NEUTRAL_30 },
  count: { flex: 1 },
  move: { marginRight: 24 },
});
