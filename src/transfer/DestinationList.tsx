/*
 * Renders the sections of the current level as a scrolling list, with a header for each section
 * and a row for each destination. All data and actions come from the control object, so the list
 * itself holds no state. A tap on a row or header calls back into that object, which then supplies
 * the new sections or selection.
 */
import type { ReactNode } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { Colors } from '@/ui/theme/colors';
import type { DestinationItem } from './destinations';
import { MoveAndMakeACopyItem } from './MoveAndMakeACopyItem';
import { MoveSectionHeader } from './MoveSectionHeader';
import type { useControlMoveAndMakeACopy } from './useControlMoveAndMakeACopy';

interface DestinationListProps {
  control: ReturnType<typeof useControlMoveAndMakeACopy>;
  isMove: boolean;
  /** Scrolls with the list. */
  heading: ReactNode;
}

/**
 * The section is part of the key, so that equal ids in two sections remain distinct, both for the
 * list and for the comparison with the selected item.
 */
const keyOf = ({ section, _id }: DestinationItem) => `${section} ${_id}`;

const Separator = () => <View style={styles.separator} />;

/** Lists the destinations of one level. A tap selects a destination or opens its own list. */
export function DestinationList({ control, isMove, heading }: DestinationListProps) {
  const { dataRender, itemSelected, selectDestination, openDestinationLevel, setCloseListData } = control;
  // The selection isn't part of the sections, so extraData tells the list that its rows depend on
  // it too.
  return (
    <SectionList
      sections={dataRender}
      keyExtractor={keyOf}
      extraData={itemSelected}
      showsVerticalScrollIndicator={false}
      stickySectionHeadersEnabled={false}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={<View style={styles.heading}>{heading}</View>}
      ItemSeparatorComponent={Separator}
      renderSectionHeader={({ section }) => (
        <MoveSectionHeader section={section} setCloseListData={setCloseListData} isMove={isMove} />
      )}
      renderItem={({ item }) => {
        const { opens } = item;
        // Undefined for a destination without a list of its own. Such a row falls back to
        // selecting the item and gets no arrow, while the others open their level from both the
        // row and the arrow.
        const open = opens && (() => openDestinationLevel(opens));
        return (
          <MoveAndMakeACopyItem
            {...item}
            isSelected={!!itemSelected && keyOf(itemSelected) === keyOf(item)}
            onPressItem={open ?? (() => selectDestination(item))}
            onPressNext={open}
          />
        );
      }}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  heading: { paddingHorizontal: 24, paddingVertical: 12 },
  separator: { height: 1, marginHorizontal: 24, backgroundColor: Colors.NEUTRAL_20 },
});
