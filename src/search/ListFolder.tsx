/*
 * Renders the folders of the current search as a titled horizontal row with a divider below. It
 * takes no props: the folders and the refresh flag both come from the folder state in the store,
 * so the parent only decides whether the row appears.
 */
import { FlatList, StyleSheet, View } from 'react-native';
import { FolderTile, SkeletonFolderItem } from '@/documents/FolderTile';
import { getFolderState } from '@/state/folder/folderSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

/** Shows the folders found in a horizontal list. */
export function ListFolder() {
  // During a refresh, the stored folders stay in the list and each one is drawn as a skeleton, so
  // the row keeps its length. With no stored folders there is nothing to replace, and the empty
  // text shows even while refreshing.
  const { searchFolders, loadingRefreshFolder } = useAppSelector(getFolderState);
  return (
    <View>
      <Text type="body1_semiBold" accessibilityRole="header" style={styles.title}>
        Folders
      </Text>
      <FlatList
        horizontal
        data={searchFolders.folders}
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => (loadingRefreshFolder ? <SkeletonFolderItem /> : <FolderTile folder={item} />)}
        ListEmptyComponent={<Text gray>No results found for folders</Text>}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="never"
        contentContainerStyle={styles.folders}
      />
      <View style={styles.divider} />
    </View>
  );
}

const styles = StyleSheet.create({
  title: { paddingHorizontal: 24, paddingVertical: 8 },
  folders: { gap: 12, paddingHorizontal: 24 },
  divider: { height: 1, marginTop: 16, marginHorizontal: 24, backgroundColor: Colors.NEUTRAL_20 },
});
