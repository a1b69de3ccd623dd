import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformFacts';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TAB_BAR_HEIGHT } from '@/ui/components/tabBarHeight';
import { Colors } from '@/ui/theme/colors';
import { motionTime, nativeDriver } from '@/ui/theme/motion';

interface SheetSelectMultipleProps {
  count: number;
  total: number;
  onAnswer: (isAccepted: boolean) => void;
}

const HIDDEN_OFFSET = 250;
const SLIDE_DURATION = 250;

const Answer = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <ScaleTouchable onPress={onPress}>
    <Text bold color={Colors.WHITE}>
      {label}
    </Text>
  </ScaleTouchable>
);

/** Answers several requests at once. */
export function SheetSelectMultiple({ count, total, onAnswer }: SheetSelectMultipleProps) {
  const { bottom } = useSafeAreaInsets();
  const [offset] = useState(() => new Animated.Value(isTablet() ? 0 : HIDDEN_OFFSET));
  useEffect(() => {
    Animated.timing(offset, {
      toValue: 0,
      duration: motionTime(SLIDE_DURATION),
      useNativeDriver: nativeDriver,
    }).start();
  }, [offset]);
  return (
    <Animated.View
      accessibilityRole="toolbar"
      style={[
        styles.bar,
        { height: TAB_BAR_HEIGHT + bottom, paddingBottom: bottom },
        { transform: [{ translateY: offset }] },
      ]}
    >
      <Text color={Colors.WHITE} accessibilityLiveRegion="polite" style={styles.count}>
        {`${count}/${total} Selected`}
      </Text>
      <Answer label="Reject" onPress={() => onAnswer(false)} />
      <View style={styles.separator} />
      <Answer label="Accept" onPress={() => onAnswer(true)} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 24,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: Colors.SECONDARY_100,
  },
  count: { flex: 1 },
  separator: { width: 1, height: 16, marginHorizontal: 16, backgroundColor: Colors.WHITE },
});
