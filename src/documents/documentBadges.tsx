/*
 * Holds the small marks and buttons that are laid over or beside a document: storage logo, star,
 * selection overlay and menu button. They keep no state and get their data, and mostly their
 * position, from the caller. Labels for screen readers are set here too, so that the same star
 * reads alike wherever it is shown.
 */
import { type ColorValue, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { CoverImage } from '@/platform/screen/CoverImage';
import { Touchable } from '@/platform/screen/Touchable';
import { checkStorageLocation } from '@/services/texts/fileNames';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

const logo = { width: 16, height: 16 };

export const StorageLogo = ({ service }: { service?: string }) => (
  <CoverImage source={checkStorageLocation(service)} style={logo} />
);

/** Makes a star icon visible to screen readers, which skip icons by default. */
export const accessibleStar = {
  'aria-hidden': false,
  accessibilityRole: 'image',
  accessibilityLabel: 'Starred',
} as const;

/**
 * Puts the star into the label of the whole item: "Plans" becomes "Plans, starred". A missing name
 * counts as empty, so the label never contains "undefined".
 */
export const withStarLabel = (name = '', isStarred: boolean) => (isStarred ? `${name}, starred` : name);

export const StarBadge = ({ style }: { style: StyleProp<ViewStyle> }) => (
  <View style={[styles.star, style]}>
    <Icon name="basic-starred" size={isTablet() ? 20 : 18} color={Colors.WARNING_50} {...accessibleStar} />
  </View>
);

/** Covers the thumbnail of a selected document. */
export const SelectedOverlay = ({ color, style }: { color: ColorValue; style: StyleProp<ViewStyle> }) => (
  <View style={[styles.cover, { backgroundColor: color }, style]}>
    <Icon name="basic-check-secondary-60" size={isTablet() ? 32 : 24} color={Colors.PRIMARY} />
  </View>
);

/**
 * Widens the area that reacts to a press without changing the layout. A button 16 wide, as in
 * `DocumentTile`, reacts across 16 + 16 + 16 = 48.
 */
const HIT_SLOP = { top: 16, bottom: 16, left: 16, right: 16 };

interface MenuButtonProps {
  name: string;
  disabled: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/**
 * The name goes into the label because a list holds many of these buttons, which would otherwise
 * sound identical to a screen reader.
 */
export const MenuButton = ({ name, disabled, onPress, style }: MenuButtonProps) => (
  <Touchable
    accessibilityRole="button"
    accessibilityLabel={`More actions for ${name}`}
    hitSlop={HIT_SLOP}
    disabled={disabled}
    onPress={onPress}
    style={style}
  >
    <Icon name="basic-more-vertical" color={Colors.NEUTRAL_70} />
  </Touchable>
);

/**
 * Both are positioned absolutely but have no offsets or size here. The caller's style must supply
 * them, as `DocumentTile` does with the corner of its star and the size of its picture.
 */
const styles = StyleSheet.create({
  star: { position: 'absolute', borderRadius: 4, backgroundColor: Colors.NEUTRAL_10 },
  cover: { position: 'absolute', borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
});
