/*
 * Draws the folder strip of a tab: a header line with buttons, then a horizontal list of tiles
 * that starts with a way to create a folder. Whether the strip is open and how far the chevron is
 * turned come in as props, while folders, tab, loading flags and selection mode are read from the
 * store. With no folders and no load running, a text follows the list: an empty notice once this
 * folder type has loaded, otherwise an error with a retry button.
 */
import { Animated, FlatList, Image, StyleSheet, View } from 'react-native';
import { FOLDER_TILE, FolderTile, SkeletonFolderItem } from '@/documents/FolderTile';
import { useDocumentFolder } from '@/documents/useDocumentFolder';
import { CreateFolderService } from '@/services/dialogs/createFolderService';
import { FolderPermissions } from '@/services/folderPermissions';
import { getCurrentOrgUser } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { FolderOwnerType, FolderPermission } from '@/state/folder/folderEnums';
import { getFolderState } from '@/state/folder/folderSelectors';
import { getIsMultipleMode, getTab, getTabFolders, getTabFolderType } from '@/state/home/homeSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { useHasFailed } from '@/ui/useHasFailed';

interface DocumentFolderProps {
  /**
   * Hides only the tiles and their messages; the header line stays, so that the user can open the
   * strip again.
   */
  isShowFolders: boolean;
  /**
   * Receives the wanted state, not a request to toggle.
   */
  setIsShowFolder: (isShown: boolean) => void;
  /** Rotation of the chevron. */
  rotateZ: Animated.AnimatedInterpolation<string>;
}

/**
 * Tabs in which folders can be created at all. Starred and Shared are left out, so a create
 * permission has no effect there.
 */
const tabsWithNewFolders: DocumentFilterTypes[] = [
  DocumentFilterTypes.MyDocument,
  DocumentFilterTypes.Team,
  DocumentFilterTypes.Zurava,
];

/**
 * Words for the hint in `NoFolders`. My Documents needs no entry, because folders can always be
 * created there and the hint is then left out.
 */
const kinds: Partial<Record<DocumentFilterTypes, string>> = {
  [DocumentFilterTypes.Starred]: 'starred',
  [DocumentFilterTypes.Shared]: 'shared',
  [DocumentFilterTypes.Team]: 'team',
  [DocumentFilterTypes.Zurava]: 'zurava',
};

/** "View all" is only shown for more folders than this. */
const FEW_FOLDERS = 2;

/**
 * The wrapper keeps the press event from being passed to `open` as an argument.
 */
const createFolder = () => CreateFolderService.open();

/**
 * My Documents needs no permission; elsewhere the answer depends on whether the current user is
 * personal or belongs to an organization. The result can be true for a tab that offers no new
 * folders, so the caller must also check `tabsWithNewFolders`.
 */
function useCanCreateFolder(tab: DocumentFilterTypes) {
  const { isPersonal } = useAppSelector(getCurrentOrgUser);
  const type = isPersonal ? FolderOwnerType.PERSONAL : FolderOwnerType.ORGANIZATION;
  return (
    tab === DocumentFilterTypes.MyDocument || new FolderPermissions({ type }).hasPermission(FolderPermission.CREATE)
  );
}

/**
 * The buttons depend on the number of folders: with none there is only the chevron, with one or
 * two also the sort button, and from three on also "View all".
 */
function HeaderLine({ isShowFolders, setIsShowFolder, rotateZ }: DocumentFolderProps) {
  const count = useAppSelector(getTabFolders).length;
  return (
    <View style={styles.header}>
      <Text type="h5" accessibilityRole="header" style={styles.title}>
        Folders
      </Text>
      {count > 0 && (
        <ScaleTouchable
          accessibilityLabel="Sort folders"
          onPress={() => NavigationService.navigate(RouteName.FILTER_FOLDER)}
        >
          <Icon name="basic-filter" />
        </ScaleTouchable>
      )}
      <ScaleTouchable
        accessibilityLabel={isShowFolders ? 'Hide folders' : 'Show folders'}
        onPress={() => setIsShowFolder(!isShowFolders)}
      >
        <Animated.View style={{ transform: [{ rotateZ }] }}>
          <Icon name="chevron-down" />
        </Animated.View>
      </ScaleTouchable>
      {count > FEW_FOLDERS && (
        <ScaleTouchable onPress={() => NavigationService.navigate(RouteName.ALL_FOLDER)}>
          <Text type="body2_medium" color={Colors.PRIMARY}>
            View all
          </Text>
        </ScaleTouchable>
      )}
    </View>
  );
}

const NewFolder = () => (
  <ScaleTouchable accessibilityLabel="New Folder" onPress={createFolder} style={styles.newFolder}>
    <Image source={ImageAssets.NEW_FOLDER} resizeMode="contain" style={styles.newFolderImage} />
    <Text type="caption" numberOfLines={1}>
      New Folder
    </Text>
  </ScaleTouchable>
);

const AddFolder = () => (
  <ScaleTouchable accessibilityLabel="New Folder" onPress={createFolder} style={styles.addFolder}>
    <Icon name="add" size={32} />
  </ScaleTouchable>
);

/**
 * Picks the first element of the strip, which stands before the folder tiles.
 */
function CreateElement({ canCreateFolder, hasFolders }: { canCreateFolder: boolean; hasFolders: boolean }) {
  const folderType = useAppSelector(getTabFolderType);
  // Without the loading flag, the rest of the state is looked up by folder type, as in
  // `lists[folderType]`.
  const { loadingFolder, ...lists } = useAppSelector(getFolderState);
  // Folder searches also set `loadingFolder`.
  const isLoading = loadingFolder === true && !lists[folderType].hasFirstLoaded;
  // This check comes first, so that users who can't create folders get the narrow spacer even
  // during loading.
  if (!canCreateFolder) return <View style={styles.noCreate} />;
  // Holds the height of a tile, so that the strip doesn't collapse before the first folders
  // arrive.
  if (isLoading) return <View style={styles.loading} />;
  return hasFolders ? <AddFolder /> : <NewFolder />;
}

/**
 * If the user can create folders, the gray text only accompanies the "New Folder" button.
 * Otherwise it is the main message, and a second line says which folders will appear.
 */
const NoFolders = ({ canCreateFolder, tab }: { canCreateFolder: boolean; tab: DocumentFilterTypes }) => (
  <View style={styles.empty}>
    <Text gray={canCreateFolder} center>
      No folders here
    </Text>
    {!canCreateFolder && (
      <Text type="caption" gray center>
        {`Your ${kinds[tab]} folders will show up here`}
      </Text>
    )}
  </View>
);

/** Shown if the folders couldn't be loaded. */
function FailedFolders() {
  const { onRefresh } = useDocumentFolder();
  // Draws nothing until a failure is reported, so the strip stays blank below its header if
  // loading simply hasn't begun. Both hooks run before this return, which keeps their order the
  // same in every render.
  if (!useHasFailed()) return null;
  return (
    <View style={styles.empty}>
      <Text gray center>
        Something went wrong. Please try again!
      </Text>
      <ScaleTouchable accessibilityLabel="Load folders again" onPress={() => onRefresh()}>
        <Text type="body2_medium" color={Colors.PRIMARY}>
          Try again
        </Text>
      </ScaleTouchable>
    </View>
  );
}

/** The folders of the current tab, above its documents. */
export function DocumentFolder(props: DocumentFolderProps) {
  const folders = useAppSelector(getTabFolders);
  const folderType = useAppSelector(getTabFolderType);
  const tab = useAppSelector(getTab);
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  const { loadingFolder, loadingRefreshFolder, ...lists } = useAppSelector(getFolderState);
  // The hook must stand on the left: after `includes`, it would be skipped on some tabs, and React
  // needs the same hooks in every render. Example: on Starred, a user with the permission gets
  // true && false, so no create button.
  const canCreateFolder = useCanCreateFolder(tab) && tabsWithNewFolders.includes(tab);
  const hasFolders = folders.length > 0;
  // An empty list means "no folders" only after a successful first load; before that, it may be
  // the result of a failed one.
  const emptyStrip = lists[folderType].hasFirstLoaded ? (
    <NoFolders canCreateFolder={canCreateFolder} tab={tab} />
  ) : (
    <FailedFolders />
  );
  // While documents are being selected, the whole strip is dimmed and takes no touches. During a
  // refresh, each existing tile is replaced by a skeleton, so the number of tiles and the scroll
  // position don't jump.
  return (
    <View style={isMultipleMode && styles.idle}>
      <HeaderLine {...props} />
      {props.isShowFolders && (
        <>
          <FlatList
            horizontal
            data={folders}
            keyExtractor={({ _id }) => _id}
            renderItem={({ item }) => (loadingRefreshFolder ? <SkeletonFolderItem /> : <FolderTile folder={item} />)}
            ListHeaderComponent={<CreateElement canCreateFolder={canCreateFolder} hasFolders={hasFolders} />}
            bounces={hasFolders}
            showsHorizontalScrollIndicator={false}
            maxToRenderPerBatch={5}
            updateCellsBatchingPeriod={50}
            windowSize={7}
            contentContainerStyle={[styles.strip, !hasFolders && styles.centred]}
          />
          {!hasFolders && loadingFolder !== true && emptyStrip}
        </>
      )}
    </View>
  );
}

/**
 * The left edge lines up with the header's padding of 24: `addFolder` has that margin itself,
 * while the `noCreate` spacer of 12 is followed by the strip's gap of 12. In `centred`, `flexGrow`
 * lets the content fill the strip so that there is room to centre it, and the right padding is
 * reset because it would shift the middle.
 */
const styles = StyleSheet.create({
  idle: { opacity: 0.5, pointerEvents: 'none' },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 24, paddingVertical: 16 },
  title: { flex: 1 },
  strip: { gap: 12, paddingRight: 24 },
  centred: { flexGrow: 1, justifyContent: 'center', paddingRight: 0 },
  noCreate: { width: 12 },
  loading: { height: FOLDER_TILE },
  newFolder: { width: 90, height: FOLDER_TILE, alignItems: 'center', justifyContent: 'center' },
  newFolderImage: { width: 48, height: 36, marginBottom: 8 },
  addFolder: {
    width: 64,
    height: FOLDER_TILE,
    marginLeft: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: Colors.NEUTRAL_40,
  },
  empty: { alignItems: 'center', paddingHorizontal: 24 },
});
