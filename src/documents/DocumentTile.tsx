import { memo } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { isTablet } from '@/platform/platformFacts';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { AlertDot } from './AlertDot';
import type { DocumentLookProps } from './DocumentItem';
import { MenuButton, SelectedCover, StarBadge, StorageLogo } from './DocumentMarks';
import { ImageThumbnail } from './ImageThumbnail';

interface DocumentTileProps extends DocumentLookProps {
  widthItem: number;
  isFirstColumn: boolean;
  docId: string;
  isNew: boolean;
  currentDocType: DocumentFilterTypes;
}

const PADDING = 10;
const TEXTS_HEIGHT = 44;

const thumbnailHeight = (widthItem: number) => Math.round((widthItem * 72) / (isTablet() ? 218 : 160)) - 2;

/** Lists know where a tile lies without measuring it. */
export const documentTileHeight = (widthItem: number) =>
  2 * PADDING + thumbnailHeight(widthItem) + 2 + 8 + TEXTS_HEIGHT;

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
  ...newMark
}: DocumentTileProps) {
  const size = { width: widthItem + 16, height: documentTileHeight(widthItem) };
  return (
    <View style={[styles.tile, size, isFirstColumn && styles.firstColumn, isSelected && styles.selected]}>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityState={{ selected: isSelected }}
        activeOpacity={0.6}
        onPress={onPress}
        onLongPress={onLongPress}
        style={styles.main}
      >
        <View style={styles.thumbnail}>
          <ImageThumbnail
            widthImage={size.width - 2 * PADDING - 2}
            heightImage={thumbnailHeight(widthItem)}
            thumbnailUrl={thumbnail}
          />
          {isSelected && <SelectedCover color={Colors.NEUTRAL_90_OPACITY(0.7)} />}
        </View>
        {isStarred && <StarBadge style={styles.star} />}
        <View style={styles.texts}>
          <Text numberOfLines={1}>{name}</Text>
          <View style={styles.facts}>
            <Text type="caption" color={Colors.NEUTRAL_50}>{`${date} •`}</Text>
            <StorageLogo service={service} />
          </View>
        </View>
      </TouchableOpacity>
      {!isSelected && <MenuButton name={name} disabled={isMultipleMode} onPress={onPressMenu} style={styles.menu} />}
      {isNew && <AlertDot {...newMark} gridViewMode />}
    </View>
  );
});

const styles = StyleSheet.create({
  tile: { marginRight: 16, padding: PADDING },
  firstColumn: { marginLeft: 16 },
  selected: { backgroundColor: Colors.SECONDARY_20, borderRadius: 8 },
  main: { flex: 1 },
  thumbnail: { borderRadius: 8, borderWidth: 1, borderColor: Colors.NEUTRAL_20, backgroundColor: Colors.NEUTRAL_10 },
  star: { top: 4, right: 4 },
  texts: { marginTop: 8, paddingRight: 24 },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 4, marginTop: 4 },
  menu: { position: 'absolute', right: PADDING, bottom: PADDING + 10, width: 16, alignItems: 'center' },
});
