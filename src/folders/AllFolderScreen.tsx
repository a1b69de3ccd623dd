/*
 * Shows the folders of the current home tab as a grid of tiles. The tab is looked up in a table
 * that decides whether a tile for creating a folder may come first and which text stands under an
 * empty grid. Column count and tile width are derived from the window size and handed to the
 * tiles, while the folders and the loading flag come from the store. The header's icon leads to
 * the screen for sorting.
 */
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { FolderPermissions } from '@/services/folderPermissions';
import { getCurrentOrgUser, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { FolderOwnerType, FolderPermission } from '@/state/folder/folderEnums';
import { getFolderState } from '@/state/folder/folderSelectors';
import { getTab, getTabFolders } from '@/state/home/homeSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { FolderData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { FolderGridTile, NewFolderTile } from './FolderGridTile';

const MARGIN = 24;
const GAP = 12;
/** On tablets. */
const MIN_COLUMN_WIDTH = 120;
const NEW_FOLDER_ID = 'buttonAddFolder';
/**
 * Travels through the list as if it were a folder, so that it gets a key and a grid cell of its
 * own. renderItem recognises it by its id and draws the other tile, so no real folder may carry
 * this id.
 */
const newFolderEntry: FolderData = { _id: NEW_FOLDER_ID, name: 'New Folder' };

interface TabOfFolders {
  /** True if new folders can be created here, by users with permission. */
  acceptsNewFolders?: boolean;
  emptyText?: string;
}

/**
 * Tabs missing here fall back to an empty entry: no tile for creating folders and no text when the
 * grid is empty.
 */
const tabs: Partial<Record<DocumentFilterTypes, TabOfFolders>> = {
  [DocumentFilterTypes.MyDocument]: { acceptsNewFolders: true, emptyText: 'There are no files here yet.' },
  [DocumentFilterTypes.Starred]: { emptyText: 'There are no starred folders here yet.' },
  [DocumentFilterTypes.Shared]: { emptyText: 'There are no shared folders here yet.' },
  [DocumentFilterTypes.Team]: { acceptsNewFolders: true },
  [DocumentFilterTypes.Zurava]: { acceptsNewFolders: true },
};

function useColumns() {
  const { width, height } = useWindowDimensions();
  // A tablet window of 800 by 1280 gives min(6, floor(6.67)) = 6 columns, and 1280 by 800 gives
  // min(7, 10) = 7. A narrow window of 300 would give 2, which the next line raises to 3.
  const tabletColumns = Math.min(width > height ? 7 : 6, Math.floor(width / MIN_COLUMN_WIDTH));
  const count = isTablet() ? Math.max(tabletColumns, 3) : 3;
  // Margins and gaps are taken off first so that a full row fills the width: 390 with 3 columns
  // gives (390 - 48 - 24) / 3 = 106.
  return { count, tileWidth: (width - 2 * MARGIN - (count - 1) * GAP) / count };
}

function useCanCreate() {
  const { isPersonal } = useAppSelector(getCurrentOrgUser);
  const type = isPersonal ? FolderOwnerType.PERSONAL : FolderOwnerType.ORGANIZATION;
  return new FolderPermissions({ type }).hasPermission(FolderPermission.CREATE);
}

/** All folders of the tab that the user came from. Loads nothing: the tab keeps its folders up to date. */
export function AllDocumentFolder() {
  const folders = useAppSelector(getTabFolders);
  const userId = useAppSelector(getCurrentUserId);
  const isLoading = useAppSelector(getFolderState).loadingFolder === true;
  // The count is also the list's key, because FlatList cannot change numColumns while mounted. A
  // rotation that changes the count therefore builds a new list.
  const { count, tileWidth } = useColumns();
  const canCreate = useCanCreate();
  const { acceptsNewFolders, emptyText } = tabs[useAppSelector(getTab)] ?? {};
  return (
    <View style={styles.page}>
      <TavixHeader
        title="All Folders"
        iconRight="basic-filter"
        iconRightLabel="Sort folders"
        onPressIconRight={() => NavigationService.navigate(RouteName.FILTER_FOLDER)}
      />
      <FlatList
        key={count}
        data={acceptsNewFolders && canCreate ? [newFolderEntry, ...folders] : folders}
        keyExtractor={({ _id }) => _id}
        numColumns={count}
        renderItem={({ item }) =>
          item._id === NEW_FOLDER_ID ? (
            <NewFolderTile width={tileWidth} />
          ) : (
            <FolderGridTile folder={item} width={tileWidth} userId={userId} />
          )
        }
        columnWrapperStyle={styles.line}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.grid}
        ListFooterComponent={
          !isLoading && folders.length === 0 && emptyText ? (
            <Text gray center style={styles.empty}>
              {emptyText}
            </Text>
          ) : null
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  grid: { paddingHorizontal: MARGIN, paddingTop: 8, paddingBottom: 24, gap: GAP },
  line: { gap: GAP },
  empty: { marginTop: 24 },
});
