/*
 * Draws the heading of a section in one of three forms: nothing at all, a band that collapses and
 * expands, or a plain band. A plain band may be followed by a hint to create the first item. The
 * open state isn't kept here but read from the rows, so a tap only takes effect once the caller
 * passes a changed section.
 */
import { StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { type DestinationSection, TargetMoveAndMakeACopyDoc } from './destinations';

interface MoveSectionHeaderProps {
  section: DestinationSection;
  setCloseListData: (section: TargetMoveAndMakeACopyDoc) => void;
  isMove: boolean;
}

const { ZURAVAS, TEAMS } = TargetMoveAndMakeACopyDoc;

/**
 * Builds the hint for an empty section, with the verb that fits the task. For teams during a move
 * it says that there's no team in this Zurava yet and suggests creating a team to move the
 * document to.
 */
function emptyText(title: TargetMoveAndMakeACopyDoc, isMove: boolean) {
  // Cuts off the plural ending, so TEAMS becomes team. A title without a one-letter ending would
  // lose part of its name.
  const noun = title.slice(0, -1).toLowerCase();
  const where = title === TEAMS ? ' in this Zurava yet' : '';
  return `There’s no ${noun}${where}.\nCreate a ${noun} to ${isMove ? 'move' : 'copy'} the document to here.`;
}

/** Title of a section. A tap collapses or expands it. */
export function MoveSectionHeader({ section, setCloseListData, isMove }: MoveSectionHeaderProps) {
  const { title, canExtend, disableTitle, data } = section;
  if (disableTitle) return null;
  const caption = (
    <Text type="caption" gray>
      {title}
    </Text>
  );
  if (canExtend) {
    // A collapsed section arrives without rows, so the number of rows is enough to tell whether
    // it's open.
    const isOpen = data.length > 0;
    return (
      <ScaleTouchable
        scale={0.99}
        onPress={() => setCloseListData(title)}
        accessibilityLabel={title}
        accessibilityState={{ expanded: isOpen }}
        aria-expanded={isOpen}
        style={styles.band}
      >
        {caption}
        <View style={isOpen && styles.upsideDown}>
          <Icon name="chevron-down" size={20} color={Colors.NEUTRAL_60} />
        </View>
      </ScaleTouchable>
    );
  }
  // A section with either title that can't be extended is taken to be empty, without looking at
  // its data. Code that builds the sections must keep to this, or the hint would appear above
  // existing rows.
  const isEmpty = title === ZURAVAS || title === TEAMS;
  return (
    <>
      <View style={styles.band}>{caption}</View>
      {isEmpty && (
        <Text type="caption" center gray style={styles.empty}>
          {emptyText(title, isMove)}
        </Text>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 36,
    paddingHorizontal: 24,
    paddingVertical: 8,
    backgroundColor: Colors.NEUTRAL_10,
  },
  upsideDown: { transform: [{ rotate: '180deg' }] },
  empty: { paddingHorizontal: 24, paddingVertical: 16 },
});
