/*
 * Shows a folder as a small square tile, together with the placeholder that stands in for it. A
 * press on the tile opens the folder through `useOpenFolder`, while the button in the corner hands
 * the folder to `DocumentMenuService`. Both the tile and the placeholder take their size and
 * border from the same style, so swapping one for the other does not move the layout.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { DocumentMenuService } from '@/services/dialogs/documentMenuService';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import type { FolderData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Skeleton } from '@/ui/components/Skeleton';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { withStarLabel } from './documentBadges';
import { Folder } from './Folder';
import { useOpenFolder } from './useOpenFolder';

/**
 * Side of the square tile. The positions in `shapes` are worked out for this value and must change
 * with it.
 */
export const FOLDER_TILE = 84;

export const FolderTile = memo(function FolderTile({ folder }: { folder: FolderData }) {
  const open = useOpenFolder();
  const userId = useAppSelector(getCurrentUserId) ?? '';
  // A folder without a star list counts as not starred, because `!!` turns the undefined result
  // into false.
  const isStarred = !!folder.listUserStar?.includes(userId);

  // The star is a sign and not a button: it lies inside the main touchable, so pressing it opens
  // the folder. The menu button comes after that touchable and is placed absolutely, which puts it
  // on top in the corner they share.
  return (
    <View style={styles.tile}>
      <ScaleTouchable
        accessibilityLabel={withStarLabel(folder.name, isStarred)}
        onPress={() => open(folder)}
        style={styles.main}
      >
        <Icon
          name={isStarred ? 'basic-starred' : 'basic-star'}
          size={20}
          color={isStarred ? Colors.WARNING_50 : Colors.NEUTRAL_60}
        />
        <Folder color={folder.color} type="type32" wrapperStyle={styles.icon} />
        <Text type="caption" bold center numberOfLines={1}>
          {folder.name}
        </Text>
      </ScaleTouchable>
      <ScaleTouchable
        accessibilityLabel={`More actions for folder ${folder.name ?? ''}`}
        onPress={() => DocumentMenuService.open({ selectFolder: folder })}
        style={styles.menu}
      >
        <Icon name="basic-more-vertical" size={20} />
      </ScaleTouchable>
    </View>
  );
});

/**
 * Both shapes are centred in the width of 84: 26 + 32 + 26 for the icon and 14 + 56 + 14 for the
 * name. The first has the size of a `type32` folder.
 */
const shapes = [
  { x: 26, y: 24, width: 32, height: 32 },
  { x: 14, y: 62, width: 56, height: 12 },
];

export const SkeletonFolderItem = () => (
  <Skeleton width={FOLDER_TILE} height={FOLDER_TILE} shapes={shapes} style={styles.tile} />
);

const styles = StyleSheet.create({
  tile: {
    width: FOLDER_TILE,
    height: FOLDER_TILE,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
    backgroundColor: Colors.WHITE,
  },
  main: { flex: 1, padding: 4 },
  icon: { alignSelf: 'center', marginTop: -4, marginBottom: 2 },
  // Larger than its icon, because a tap that misses this button opens the folder.
  menu: { position: 'absolute', top: 0, right: 0, width: 36, height: 36, alignItems: 'flex-end', paddingTop: 4 },
});
