/*
 * Draws the bar for a multiple selection and takes all its values and handlers from
 * useMultiSelect, so it holds no state or rules of its own beyond disabling buttons while nothing
 * is selected.
 */
import { StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { SelectionBar } from '@/ui/components/SelectionBar';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { Shadows } from '@/ui/theme/shadows';
import { useMultiSelect } from './useMultiSelect';

/** Replaces the tab bar while documents are selected. */
export function MultipleDeleteBottomSheet() {
  // Two flags govern Move: without showsMove the button is not rendered, while without canMove it
  // stays visible but grey and disabled. The icon's colour ignores count, so an empty selection
  // disables the button without greying it.
  const { isMultipleMode, count, areAllSelected, toggleAll, showsMove, canMove, move, remove } = useMultiSelect();
  return (
    <SelectionBar isVisible={isMultipleMode} style={styles.bar}>
      <ScaleTouchable onPress={toggleAll}>
        <Text type="body2_medium" color={Colors.SECONDARY_100}>
          {areAllSelected ? 'Deselect All' : 'Select All'}
        </Text>
      </ScaleTouchable>
      <View style={styles.separator} />
      <Text accessibilityLiveRegion="polite" style={styles.count}>
        {`${count} Selected`}
      </Text>
      {showsMove && (
        <ScaleTouchable accessibilityLabel="Move" disabled={count === 0 || !canMove} onPress={move} style={styles.move}>
          <Icon name="basic-move" color={canMove ? Colors.NEUTRAL_80 : Colors.NEUTRAL_30} />
        </ScaleTouchable>
      )}
      <ScaleTouchable accessibilityLabel="Delete" disabled={count === 0} onPress={remove}>
        <Icon name="basic-trash" color={Colors.NEUTRAL_80} />
      </ScaleTouchable>
    </SelectionBar>
  );
}

/**
 * Absolute positioning lays the bar over the bottom edge instead of taking room in the layout. The
 * count takes the free width and so pushes Move and Delete to the right.
 */
const styles = StyleSheet.create({
  bar: {
    ...Shadows.darkShadow,
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    backgroundColor: Colors.WHITE,
  },
  separator: { width: 1, height: 16, marginHorizontal: 12, backgroundColor: Colors.NEUTRAL_30 },
  count: { flex: 1 },
  move: { marginRight: 24 },
});
