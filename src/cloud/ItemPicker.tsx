/*
 * Draws one tile of the picker grid: a picture with the name below it, and a check mark over it if
 * the entry is chosen. The tile holds no state, so a press only hands the entry back through
 * onPress. With memo, a tile renders again only if one of its props changes, which relies on the
 * parent passing the same entry object and the same onPress function.
 */
import { memo } from 'react';
import { Image, Pressable, StyleSheet, View } from 'react-native';
import { ImageWithDefault } from '@/ui/components/ImageWithDefault';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import type { PickerEntry } from './cloudListing';

interface ItemPickerProps {
  entry: PickerEntry;
  width: number;
  isChosen: boolean;
  onPress: (entry: PickerEntry) => void;
}

/** Tile for a folder or file in the drive. */
export const ItemPicker = memo(function ItemPicker({ entry, width, isChosen, onPress }: ItemPickerProps) {
  const { name, isFolder, isUnavailable, thumbnail } = entry;
  // The picture keeps a ratio of 13 to 9: a width of 97.5 gives a height of 67.5.
  const size = { width, height: (width * 9) / 13 };
  const noPicture = name.includes('pdf') ? ImageAssets.EMPTY_THUMBNAIL_PDF : ImageAssets.IMAGE_THUMBNAIL;
  // Screen readers get a button for a folder, because a press opens it, and a checkbox for a file,
  // because a press toggles it. That is why a folder has no checked state.
  return (
    <Pressable
      onPress={() => onPress(entry)}
      disabled={isUnavailable}
      accessibilityRole={isFolder ? 'button' : 'checkbox'}
      accessibilityState={{ checked: isFolder ? undefined : isChosen, disabled: isUnavailable }}
      aria-checked={isFolder ? undefined : isChosen}
      accessibilityLabel={name}
      style={[styles.tile, { width }, isUnavailable && styles.faded]}
    >
      <View style={[styles.picture, size]}>
        {isFolder ? (
          <Image source={ImageAssets.FOLDER} resizeMode="contain" style={styles.folder} />
        ) : (
          <ImageWithDefault source={{ uri: thumbnail }} defaultSource={noPicture} style={[styles.file, size]} />
        )}
        {isChosen && (
          <View style={styles.veil}>
            <View style={styles.check}>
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

/**
 * Without "as const", the values would widen to string and no longer fit the style types.
 */
const centred = { alignItems: 'center', justifyContent: 'center' } as const;

const styles = StyleSheet.create({
  tile: { gap: 8 },
  faded: { opacity: 0.3 },
  picture: centred,
  file: { borderRadius: 8 },
  folder: { width: '75%', aspectRatio: 37 / 32 },
  veil: { ...StyleSheet.absoluteFill, ...centred, borderRadius: 8, backgroundColor: Colors.NEUTRAL_60_OPACITY(0.5) },
  check: { width: 20, height: 20, borderRadius: 10, ...centred, backgroundColor: Colors.PRIMARY },
});
