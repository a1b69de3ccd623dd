/*
 * Shows a bar with the number of selected requests and two buttons that answer them together. It
 * keeps no state: the parent passes the counts and the visibility and gets one callback with the
 * decision. The content for an empty selection is handed on to `SelectionBar`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { SelectionBar } from '@/ui/components/SelectionBar';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

interface SheetSelectMultipleProps {
  isVisible: boolean;
  /**
   * The number after the slash, so 2 selected of 5 reads "2/5 Selected".
   */
  count: number;
  total: number;
  /**
   * Gets true from Accept and false from Reject; which requests are meant is known only to the
   * caller.
   */
  onAnswer: (isAccepted: boolean) => void;
  /** Shown while nothing is selected. */
  instead: ReactNode;
}

const Answer = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <ScaleTouchable onPress={onPress}>
    <Text bold color={Colors.WHITE}>
      {label}
    </Text>
  </ScaleTouchable>
);

/** Accepts or rejects all selected requests. */
export function SheetSelectMultiple({ isVisible, count, total, onAnswer, instead }: SheetSelectMultipleProps) {
  return (
    <SelectionBar isVisible={isVisible} slides={!isTablet()} replacement={instead} style={styles.bar}>
      <Text color={Colors.WHITE} accessibilityLiveRegion="polite" style={styles.count}>
        {`${count}/${total} Selected`}
      </Text>
      <Answer label="Reject" onPress={() => onAnswer(false)} />
      <View style={styles.separator} />
      <Answer label="Accept" onPress={() => onAnswer(true)} />
    </SelectionBar>
  );
}

const styles = StyleSheet.create({
  bar: { backgroundColor: Colors.SECONDARY_100 },
  count: { flex: 1 },
  separator: { width: 1, height: 16, marginHorizontal: 16, backgroundColor: Colors.WHITE },
});
