import { memo } from 'react';
import { Image, Pressable, StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ImageWithDefault } from '@/ui/components/ImageWithDefault';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { width } from '@/ui/theme/metrics';
import type { PickerEntry } from './cloudListing';

export const TILE_WIDTH = width / (isTablet() ? 7.5 : 4);
export const COLUMNS = Math.floor(width / TILE_WIDTH - 1);
const FOLDER_WIDTH = width / (isTablet() ? 9.5 : 5.5);

interface ItemPickerProps {
  entry: PickerEntry;
  isChosen: boolean;
  onPress: (entry: PickerEntry) => void;
}

/** Tile for a folder or file in the drive. */
export const ItemPicker = memo(function ItemPicker({ entry, isChosen, onPress }: ItemPickerProps) {
  const { name, isFolder, isUnavailable, thumbnail } = entry;
  const noPicture = name.includes('pdf') ? ImageAssets.EMPTY_THUMBNAIL_PDF : ImageAssets.IMAGE_THUMBNAIL;
  return (
    <Pressable
      onPress={() => onPress(entry)}
      disabled={isUnavailable}
      accessibilityRole={isFolder ? 'button' : 'checkbox'}
      accessibilityState={{ checked: isFolder ? undefined : isChosen, disabled: isUnavailable }}
      aria-checked={isFolder ? undefined : isChosen}
      accessibilityLabel={name}
      style={[styles.tile, isUnavailable && styles.faded]}
    >
      <View style={styles.picture}>
        {isFolder ? (
          <Image source={ImageAssets.FOLDER} resizeMode="contain" style={styles.folder} />
        ) : (
          <ImageWithDefault source={{ uri: thumbnail }} defaultSource={noPicture} style={styles.file} />
        )}
        {isChosen && (
          <View style={styles.veil}>
            <View style={styles.mark}>
              <Icon name="basic-check" size={13} color={Colors.WHITE} />
            </View>
          </View>
        )}
      </View>
      <Text type="caption" center numberOfLines={3}>
        {name}
      </Text>
    </Pressable>
  );
});

const file = { width: TILE_WIDTH, height: (TILE_WIDTH * 9) / 13, borderRadius: 8 };
const centred = { alignItems: 'center', justifyContent: 'center' } as const;

const styles = StyleSheet.create({
  tile: { width: TILE_WIDTH, gap: 8 },
  faded: { opacity: 0.3 },
  picture: { ...file, ...centred },
  file,
  folder: { width: FOLDER_WIDTH, height: (FOLDER_WIDTH * 32) / 37 },
  veil: { ...StyleSheet.absoluteFill, ...centred, borderRadius: 8, backgroundColor: Colors.NEUTRAL_60_OPACITY(0.5) },
  mark: { width: 20, height: 20, borderRadius: 10, ...centred, backgroundColor: Colors.PRIMARY },
});
