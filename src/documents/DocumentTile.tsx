/*
 * Draws a document as a grid tile: thumbnail on top, name and date below, with badges laid over
 * them. All state comes in through props, and presses go back out through the callbacks. The
 * tile's size is derived from the column width with the helpers of `rowLayout`, and the thumbnail
 * and its selection overlay share one computed size so that they cover the same area.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Touchable } from '@/platform/screen/Touchable';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { AlertDot } from './AlertDot';
import { MenuButton, SelectedOverlay, StarBadge, StorageLogo } from './documentBadges';
import type { DocumentCardProps } from './documentCardProps';
import { ImageThumbnail } from './ImageThumbnail';
import { documentTileHeight, ROW_GAP, TILE_PADDING, tileThumbnailHeight } from './rowLayout';

interface DocumentTileProps extends DocumentCardProps {
  widthItem: number;
  isFirstColumn: boolean;
  docId: string;
  isNew: boolean;
  currentDocType: DocumentFilterTypes;
}

/**
 * `ownerName` is part of the shared card props but is not shown here. Taking it out by name keeps
 * it from the rest object, which is passed to `AlertDot` with `docId` and `currentDocType`.
 */
export const DocumentTile = memo(function DocumentTile({
  widthItem,
  isFirstColumn,
  name,
  date,
  service,
  thumbnail,
  isStarred,
  isSelected,
  isMultipleMode,
  onPress,
  onLongPress,
  onPressMenu,
  ownerName: _,
  isNew,
  ...alertDot
}: DocumentTileProps) {
  // The tile is 16 wider than its column width: a `widthItem` of 160 gives 176.
  const size = { width: widthItem + 16, height: documentTileHeight(widthItem) };
  // Takes the padding off both sides of the tile, so the picture is exactly as wide as `widthItem`
  // when `TILE_PADDING` is 8.
  const picture = { width: size.width - 2 * TILE_PADDING, height: tileThumbnailHeight(widthItem) };
  // The menu button is a sibling of the main touchable, not a child, so it handles its own
  // presses. It is disabled in multiple mode and gone from a selected tile. The selected state is
  // given to screen readers in multiple mode alone, as it means nothing outside it.
  return (
    <View style={[styles.tile, size, isFirstColumn && styles.firstColumn, isSelected && styles.selected]}>
      <Touchable
        accessibilityRole="button"
        accessibilityState={isMultipleMode ? { selected: isSelected } : undefined}
        activeOpacity={0.6}
        onPress={onPress}
        onLongPress={onLongPress}
        style={styles.main}
      >
        <ImageThumbnail widthImage={picture.width} heightImage={picture.height} thumbnailUrl={thumbnail} />
        {isSelected && <SelectedOverlay color={Colors.NEUTRAL_90_OPACITY(0.7)} style={picture} />}
        {isStarred && <StarBadge style={styles.star} />}
        <View style={styles.texts}>
          <Text numberOfLines={1}>{name}</Text>
          <View style={styles.facts}>
            {!!date && (
              <Text type="caption" color={Colors.NEUTRAL_50} numberOfLines={1} style={styles.date}>
                {`${date} •`}
              </Text>
            )}
            <StorageLogo service={service} />
          </View>
        </View>
      </Touchable>
      {!isSelected && <MenuButton name={name} disabled={isMultipleMode} onPress={onPressMenu} style={styles.menu} />}
      {isNew && <AlertDot {...alertDot} gridViewMode />}
    </View>
  );
});

/**
 * The texts leave 24 free on the right for the menu button, which is 16 wide and lies over that
 * corner. Tiles carry their gap on the right, so the first column needs a left margin of its own.
 */
const styles = StyleSheet.create({
  tile: { marginRight: 16, marginBottom: ROW_GAP, padding: TILE_PADDING },
  firstColumn: { marginLeft: 16 },
  selected: { backgroundColor: Colors.SECONDARY_20, borderRadius: 8 },
  main: { flex: 1 },
  star: { top: 4, right: 4 },
  texts: { marginTop: 8, paddingRight: 24 },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 4, marginTop: 4 },
  date: { flexShrink: 1 },
  menu: { position: 'absolute', right: TILE_PADDING, bottom: TILE_PADDING + 10, width: 16, alignItems: 'center' },
});
