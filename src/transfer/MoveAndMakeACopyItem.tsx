/*
 * Draws one row of the destination list: an icon or picture, the label and, if the destination
 * contains others, an arrow. The row and the arrow are separate touch targets side by side, which
 * lets the arrow work while the rest is disabled. What a press does is up to the caller, and only
 * the failure of a picture is remembered here.
 */
import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { generateUrl } from '@/ui/components/generateUrl';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import type { DestinationItem } from './destinations';

export const HEIGHT_ITEM_MOVE_OR_MAKE_A_COPY = 64;

type DestinationIconProps = Pick<DestinationItem, 'avatar' | 'icon' | 'insideWorkSpace'>;

/**
 * Chooses between three looks. Without an avatar it draws the named icon, or a folder if none is
 * given. With an avatar it draws the remote picture, and falls back to the default one if there is
 * no remoteId or loading has failed.
 */
function DestinationIcon({ avatar, icon = 'basic-folder', insideWorkSpace }: DestinationIconProps) {
  // Isn't reset while the icon is mounted, so a picture that failed to load isn't requested again.
  const [hasFailed, setHasFailed] = useState(false);
  // The location that holds the documents is greyed out. For the others the color is undefined,
  // which leaves the choice to Icon.
  if (!avatar) {
    return (
      <View style={styles.icon}>
        <Icon name={icon} color={insideWorkSpace ? Colors.NEUTRAL_40 : undefined} />
      </View>
    );
  }
  const { remoteId, defaultSource } = avatar;
  return (
    <View style={[styles.icon, styles.frame, insideWorkSpace && styles.faded]}>
      {remoteId && !hasFailed ? (
        <Image source={{ uri: generateUrl(remoteId) }} onError={() => setHasFailed(true)} style={styles.picture} />
      ) : (
        <Image source={defaultSource} resizeMode="contain" style={styles.defaultPicture} />
      )}
    </View>
  );
}

interface MoveAndMakeACopyItemProps extends DestinationItem {
  /**
   * Decided by the list, which compares section and id, since a row doesn't know about the others.
   */
  isSelected: boolean;
  /**
   * Selects the destination, or opens its list if it has one. It isn't called while
   * insideWorkSpace disables the row.
   */
  onPressItem: () => void;
  /** Only set if the destination contains others. */
  onPressNext?: () => void;
}

/** One destination. The one that contains the documents is disabled, except for the arrow that opens its list. */
export const MoveAndMakeACopyItem = ({
  label,
  avatar,
  icon,
  insideWorkSpace,
  isSelected,
  onPressItem,
  onPressNext,
}: MoveAndMakeACopyItemProps) => (
  <View style={[styles.item, isSelected && styles.selected]}>
    <ScaleTouchable
      scale={0.99}
      disabled={insideWorkSpace}
      onPress={onPressItem}
      accessibilityLabel={label}
      accessibilityState={{ selected: isSelected, disabled: !!insideWorkSpace }}
      aria-selected={isSelected}
      style={styles.destination}
    >
      <DestinationIcon avatar={avatar} icon={icon} insideWorkSpace={insideWorkSpace} />
      <View style={styles.texts}>
        <Text type="body2_medium" numberOfLines={1} color={insideWorkSpace ? Colors.NEUTRAL_40 : undefined}>
          {label}
        </Text>
        {insideWorkSpace && (
          <Text type="caption" italic color={Colors.NEUTRAL_40}>
            (File is already in this workspace)
          </Text>
        )}
      </View>
    </ScaleTouchable>
    {onPressNext && (
      <ScaleTouchable onPress={onPressNext} accessibilityLabel={`Open ${label}`} style={styles.arrow}>
        <Icon name="basic-arrow-right" />
      </ScaleTouchable>
    )}
  </View>
);

/**
 * The frame's radius of 16 is half of its 32 by 32 size, which makes a circle, and the hidden
 * overflow cuts the square picture to that shape. The destination stretches against the row's
 * centering, so its touch area fills the full height of 64 and not just the height of the text.
 */
const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center', height: HEIGHT_ITEM_MOVE_OR_MAKE_A_COPY, paddingHorizontal: 24 },
  selected: { backgroundColor: Colors.SECONDARY_20 },
  destination: { flex: 1, flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch' },
  icon: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
  frame: {
    borderRadius: 16,
    borderWidth: 1,
    borderColor: Colors.WHITE,
    backgroundColor: Colors.NEUTRAL_20,
    overflow: 'hidden',
  },
  faded: { opacity: 0.4 },
  picture: { width: 32, height: 32 },
  defaultPicture: { width: 18, height: 14 },
  texts: { flex: 1, marginLeft: 12 },
  arrow: { marginLeft: 12 },
});
