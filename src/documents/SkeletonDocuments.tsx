/*
 * Maps a fixed list of fake ids to placeholders, so there is something to show before real
 * documents exist. The layout read from the store sets three things together: the column width,
 * the container style and the kind of placeholder.
 */
import { StyleSheet, View } from 'react-native';
import { DocListType } from '@/state/document/documentEnums';
import { getLayout } from '@/state/home/homeSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { fakeListDataSkeleton } from '@/ui/components/fakeListDataSkeleton';
import { Colors } from '@/ui/theme/colors';
import { SkeletonDocItem } from './SkeletonDocItem';
import { useDocumentColumns } from './useDocumentColumns';

/** Fills the screen with placeholders in the current layout (list or grid). */
export function SkeletonDocuments() {
  const docListType = useAppSelector(getLayout);
  const isGrid = docListType === DocListType.Grid;
  const { widthItem } = useDocumentColumns(isGrid);
  // Entries get a divider in the list alone. In the grid the style is `false`, which React Native
  // ignores.
  return (
    <View style={isGrid ? styles.grid : styles.list}>
      {fakeListDataSkeleton.map((id, index) => (
        <View key={id} style={!isGrid && styles.entry}>
          <SkeletonDocItem index={index} docListType={docListType} widthItem={widthItem} />
        </View>
      ))}
    </View>
  );
}

/**
 * The grid has padding on the left but none on the right, as the tiles bring their own right
 * margin. Whatever reaches past the container is clipped.
 */
const styles = StyleSheet.create({
  list: { marginHorizontal: 24 },
  entry: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20, marginBottom: 8 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingLeft: 24, overflow: 'hidden' },
});
