/*
 * Imitates the layout of the search results with placeholders, so that little moves when the real
 * list replaces it. The bars stand where the result count and the section titles will be, and the
 * folder section is left out for a search inside a folder.
 */
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { SkeletonFolderItem } from '@/documents/FolderTile';
import { SkeletonDocItem } from '@/documents/SkeletonDocItem';
import { DocListType } from '@/state/document/documentEnums';
import { fakeListDataSkeleton } from '@/ui/components/fakeListDataSkeleton';
import { Skeleton } from '@/ui/components/Skeleton';
import { Colors } from '@/ui/theme/colors';

const Bar = ({ width }: { width: number }) => (
  <Skeleton width={width} height={24} shapes={[{ x: 0, y: 0, width, height: 24 }]} style={styles.bar} />
);

/**
 * The row does not scroll; placeholders that don't fit are clipped by `overflow: 'hidden'`.
 */
const Folders = () => (
  <>
    <Bar width={60} />
    <View style={styles.folders}>
      {fakeListDataSkeleton.map((id) => (
        <SkeletonFolderItem key={id} />
      ))}
    </View>
    <View style={styles.divider} />
  </>
);

/** Shown until the results have loaded. */
export function SkeletonSearch({ searchInFolder }: { searchInFolder: boolean }) {
  const { width } = useWindowDimensions();
  return (
    <ScrollView accessibilityLabel="Searching" showsVerticalScrollIndicator={false} style={styles.page}>
      <Bar width={98} />
      {!searchInFolder && <Folders />}
      <Bar width={90} />
      {fakeListDataSkeleton.map((id, index) => (
        <SkeletonDocItem key={id} index={index} docListType={DocListType.List} widthItem={width} />
      ))}
    </ScrollView>
  );
}

/**
 * The page has padding on the left only, so the folder row can run to the right edge of the
 * screen. The divider therefore needs its own right margin.
 */
const styles = StyleSheet.create({
  page: { paddingLeft: 24 },
  bar: { marginVertical: 8 },
  folders: { flexDirection: 'row', gap: 12, overflow: 'hidden' },
  divider: { height: 1, marginTop: 16, marginRight: 24, backgroundColor: Colors.NEUTRAL_20 },
});
