/*
 * Lets the user pick a sort key and a direction for the folders. The page holds no state itself: a
 * hook supplies the current choices and the handlers, and both groups work with positions in an
 * array rather than with values. The close icon just goes back and calls neither apply nor reset.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { Button } from '@/ui/components/Button';
import { RadioButton } from '@/ui/components/RadioButton';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { sortKeys, useFilterFolder } from './useFilterFolder';

/**
 * Acts as one radio button of the group around it. The title is both the visible text and the
 * spoken label, and aria-checked carries the state because a change of colour would not reach a
 * screen reader.
 */
function SortKeyChip({ title, isChosen, onPress }: { title: string; isChosen: boolean; onPress: () => void }) {
  return (
    <ScaleTouchable
      accessibilityRole="radio"
      aria-checked={isChosen}
      accessibilityLabel={title}
      onPress={onPress}
      style={[styles.chip, isChosen && styles.chosenChip]}
    >
      <Text type="body2_medium" color={isChosen ? Colors.WHITE : Colors.NEUTRAL}>
        {title}
      </Text>
    </ScaleTouchable>
  );
}

export function FilterFolder() {
  const goBack = useGoBack();
  // sortBy is an index into sortKeys and order an index into orders, so reordering either array
  // changes what an index means. Titles and labels double as React keys and have to be unique
  // within their group.
  const { sortBy, chooseSortKey, orders, order, chooseOrder, reset, apply } = useFilterFolder();
  // Added to the fixed 24 below the buttons, which stay outside the scroll view: an inset of 34
  // gives 58, and no inset leaves 24.
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.page}>
      <TavixHeader
        title="Filter"
        enableGoBack={false}
        iconRight="basic-close-modal"
        iconRightLabel="Close"
        onPressIconRight={goBack}
      />
      <ScrollView style={styles.fill} contentContainerStyle={styles.body}>
        <Text type="caption" color={Colors.NEUTRAL_60}>
          SORT BY
        </Text>
        <View style={styles.chips} accessibilityRole="radiogroup">
          {sortKeys.map(({ title }, index) => (
            <SortKeyChip key={title} title={title} isChosen={index === sortBy} onPress={() => chooseSortKey(index)} />
          ))}
        </View>
        <View style={styles.divider} />
        <Text type="caption" color={Colors.NEUTRAL_60}>
          ORDER
        </Text>
        <View accessibilityRole="radiogroup">
          {orders.map((label, index) => (
            <RadioButton
              key={label}
              label={label}
              isSelected={index === order}
              onChangeValue={() => chooseOrder(index)}
            />
          ))}
        </View>
      </ScrollView>
      <View style={[styles.buttons, { paddingBottom: bottom + 24 }]}>
        <Button label="Apply" onPress={apply} />
        <Button label="Reset All" type="secondary" onPress={reset} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  fill: { flex: 1 },
  body: { paddingHorizontal: 24, paddingTop: 16 },
  chips: { flexDirection: 'row', gap: 12, marginTop: 12 },
  chip: {
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
  },
  chosenChip: { backgroundColor: Colors.SECONDARY_100, borderColor: Colors.SECONDARY_100 },
  divider: { height: 1, backgroundColor: Colors.NEUTRAL_20, marginVertical: 24 },
  buttons: { gap: 12, paddingHorizontal: 24, paddingTop: 16 },
});
