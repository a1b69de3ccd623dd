/*
 * Renders one team as a chip that selects the team when pressed. A long name also gets an info
 * button, which measures the chip on the screen and stores the result in GlobalContext.
 * ToolTipTeamName reads that value to place the full name, and the chip with the same ID draws the
 * pointer towards it. The selected chip reports its horizontal position so that the parent can
 * bring it into view.
 */
import { useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { setTeamSelected } from '@/state/authentication/authenticationSlice';
import { setSelected } from '@/state/home/homeSlice';
import type { TeamData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { GlobalContext } from '@/ui/globalContext';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

/** Longer names may be cut off, so they get a button that shows the full name. */
const SHORT_NAME = 18;

interface TeamNameProps {
  item: TeamData;
  /** Called with the position of the selected team, which may be out of sight when the list appears. */
  onSelectedLaidOut: (x: number) => void;
}

export function TeamNameComponent({ item, onSelectedLaidOut }: TeamNameProps) {
  // A team without a name gets an empty string, so the length check below can't fail.
  const { name = '' } = item;
  const dispatch = useAppDispatch();
  // Used to measure the chip. The view is marked as not collapsable, because Android may otherwise
  // drop a plain layout view, and there would be nothing to measure.
  const chip = useRef<View>(null);
  // Compares IDs rather than objects, so the chip stays selected when the team's record is
  // replaced by a fresh copy.
  const isSelected = useAppSelector(getTeamSelected)?._id === item._id;
  const { measureTeamNameInWindow, setMeasureTeamNameInWindow } = useContext(GlobalContext);

  // Clears the document selection even if the team is already selected, but doesn't set the same
  // team a second time.
  const choose = () => {
    dispatch(setSelected([]));
    if (!isSelected) dispatch(setTeamSelected(item));
  };

  // Measures on each press, because scrolling the list moves the chip. Window coordinates are
  // needed since the tooltip is rendered outside this list. The result arrives in a callback,
  // after the press handler has returned.
  const showFullName = () =>
    chip.current?.measureInWindow((x, y, width, height) =>
      setMeasureTeamNameInWindow({ x, y, width, height, teamName: name, _id: item._id }),
    );

  // The info button starts at 19 characters; a name of exactly 18 goes without. The reported x is
  // relative to the chip's parent, not to the window.
  return (
    <View
      ref={chip}
      collapsable={false}
      onLayout={({ nativeEvent }) => isSelected && onSelectedLaidOut(nativeEvent.layout.x)}
      style={[styles.chip, isSelected && styles.selected]}
    >
      <ScaleTouchable scale={1} accessibilityState={{ selected: isSelected }} onPress={choose} style={styles.name}>
        <Text type="caption" bold numberOfLines={1}>
          {name}
        </Text>
      </ScaleTouchable>
      {name.length > SHORT_NAME && (
        <ScaleTouchable accessibilityLabel={`Full name of ${name}`} onPress={showFullName} style={styles.info}>
          <Icon name="basic-info" size={16} />
          {measureTeamNameInWindow?._id === item._id && <View style={styles.pointer} />}
        </ScaleTouchable>
      )}
    </View>
  );
}

/**
 * Unselected chips have a white border of the same width, so selecting one changes its colours but
 * not its size. The pointer is a box without content whose transparent side borders leave a
 * triangle, 12 wide and 6 high.
 */
const styles = StyleSheet.create({
  chip: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.WHITE,
    backgroundColor: Colors.NEUTRAL_10,
  },
  selected: { borderColor: Colors.SECONDARY, backgroundColor: Colors.SECONDARY_20 },
  name: { height: '100%', maxWidth: 168, justifyContent: 'center', paddingHorizontal: 12 },
  info: { height: '100%', justifyContent: 'center', marginLeft: -4, paddingRight: 12 },
  pointer: {
    position: 'absolute',
    bottom: -1,
    left: 2,
    borderLeftWidth: 6,
    borderRightWidth: 6,
    borderBottomWidth: 6,
    borderLeftColor: Colors.TRANSPARENT,
    borderRightColor: Colors.TRANSPARENT,
    borderBottomColor: Colors.NEUTRAL_90,
  },
});
