/*
 * Draws the two kinds of tile in a folder grid: an existing folder and the entry for creating one.
 * A folder's tile holds two separate touch targets, its body to open the folder and a corner
 * button for the menu of actions. The dialogs are opened through services, so the tiles need no
 * callbacks from the grid.
 */
import { memo } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { withStarLabel } from '@/documents/documentBadges';
import { Folder } from '@/documents/Folder';
import { useOpenFolder } from '@/documents/useOpenFolder';
import { CreateFolderService } from '@/services/dialogs/createFolderService';
import { DocumentMenuService } from '@/services/dialogs/documentMenuService';
import type { FolderData } from '@/state/records';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

interface FolderGridTileProps {
  folder: FolderData;
  /**
   * Computed by the grid from its column count; the height is fixed by the style.
   */
  width: number;
  /**
   * Without it, the folder is shown as not starred.
   */
  userId?: string;
}

/**
 * memo compares the props shallowly, so a folder has to be replaced by a new object when its name,
 * colour or stars change. A folder mutated in place would keep its old tile.
 */
export const FolderGridTile = memo(function FolderGridTile({ folder, width, userId }: FolderGridTileProps) {
  const open = useOpenFolder();
  // The list holds the ids of users, so the star is personal: with ['a', 'b'], user 'a' sees it
  // filled and user 'c' does not. A missing list gives false rather than undefined.
  const isStarred = !!userId && !!folder.listUserStar?.includes(userId);
  return (
    <View style={[styles.tile, { width }]}>
      <ScaleTouchable
        accessibilityLabel={withStarLabel(folder.name, isStarred)}
        onPress={() => open(folder)}
        style={[styles.content, styles.main]}
      >
        <Icon
          name={isStarred ? 'basic-starred' : 'basic-star'}
          size={20}
          color={isStarred ? Colors.WARNING : Colors.NEUTRAL_40}
          style={styles.star}
        />
        <Folder color={folder.color} />
        <Text type="caption" center numberOfLines={1} style={styles.name}>
          {folder.name}
        </Text>
      </ScaleTouchable>
      <ScaleTouchable
        accessibilityLabel={`More actions for folder ${folder.name ?? ''}`}
        onPress={() => DocumentMenuService.open({ selectFolder: folder })}
        style={styles.menu}
      >
        <Icon name="basic-more-vertical" />
      </ScaleTouchable>
    </View>
  );
});

/**
 * Only opens the dialog. Here the touchable is the tile itself, so it takes the border, size and
 * centring styles together.
 */
export const NewFolderTile = ({ width }: { width: number }) => (
  <ScaleTouchable
    accessibilityLabel="New Folder"
    onPress={() => CreateFolderService.open()}
    style={[styles.tile, styles.content, { width }]}
  >
    <Image source={ImageAssets.NEW_FOLDER} resizeMode="contain" style={styles.newFolder} />
    <Text type="caption" center numberOfLines={1} style={styles.name}>
      New Folder
    </Text>
  </ScaleTouchable>
);

const styles = StyleSheet.create({
  tile: {
    height: 110,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
    backgroundColor: Colors.WHITE,
  },
  main: { flex: 1 },
  content: { alignItems: 'center', justifyContent: 'center', paddingTop: 12 },
  star: { position: 'absolute', top: 6, left: 6 },
  // Larger than its icon: a near miss would open the folder.
  menu: { position: 'absolute', top: 0, right: 0, width: 40, height: 40, alignItems: 'flex-end', paddingTop: 4 },
  name: { alignSelf: 'stretch', marginTop: 8, marginHorizontal: 6 },
  newFolder: { width: 56, height: 43 },
});
