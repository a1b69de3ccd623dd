/*
 * Draws the gallery sections for text styles, colours, icons and pictures. Each section maps over
 * the theme or asset table itself, so a new entry there shows up without a change here. The
 * sections take no props and hold no state.
 */
import { Image, StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { IconName } from '@/ui/icons/iconGlyphMap';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { textTypes } from '@/ui/theme/textStyles';

/**
 * The Vietnamese sample carries marks above its letters, so a line height that cuts them off is
 * noticeable. The caption under test and the caption with its name are both kept on one row.
 */
export const TextStyleSection = () =>
  textTypes.map((type) => (
    <View key={type} style={styles.text}>
      <Text type={type} numberOfLines={1}>
        Tài liệu mới
      </Text>
      <Text type="caption" gray>
        {type}
      </Text>
    </View>
  ));

/**
 * Drops entries whose value isn't a string, because a swatch needs one `backgroundColor`.
 * Returning an empty array from `flatMap` removes the entry.
 */
const colors = Object.entries(Colors).flatMap(([name, color]) => (typeof color === 'string' ? [{ name, color }] : []));

export const ColorSection = () => (
  <View style={styles.grid}>
    {colors.map(({ name, color }) => (
      <View key={name} style={styles.cell}>
        <View style={[styles.color, { backgroundColor: color }]} />
        <Text type="small" center numberOfLines={2}>
          {name}
        </Text>
      </View>
    ))}
  </View>
);

/**
 * The icon name is also the React key, so the values have to be unique.
 */
export const GlyphSection = () => (
  <View style={styles.grid}>
    {Object.values(IconName).map((name) => (
      <View key={name} style={styles.cell}>
        <Icon name={name} size={32} color={Colors.NEUTRAL} />
        <Text type="small" center numberOfLines={2} style={styles.name}>
          {name}
        </Text>
      </View>
    ))}
  </View>
);

export const ImageSection = () => (
  <View style={styles.grid}>
    {Object.entries(ImageAssets).map(([name, source]) => (
      <View key={name} style={styles.wideCell}>
        <Image source={source} resizeMode="contain" accessibilityLabel={name} style={styles.image} />
        <Text type="small" center numberOfLines={2} style={styles.name}>
          {name}
        </Text>
      </View>
    ))}
  </View>
);

/**
 * On a screen 375 wide, the gallery's padding leaves 327: four cells take 4 × 74 + 3 × 8 = 320,
 * and three wide cells take 3 × 100 + 2 × 8 = 316.
 */
const styles = StyleSheet.create({
  text: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginBottom: 8 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  cell: { width: 74, minHeight: 80, alignItems: 'center' },
  wideCell: { width: 100, alignItems: 'center', marginBottom: 16 },
  color: { width: 48, height: 48, borderRadius: 8, marginBottom: 4, borderWidth: 1, borderColor: Colors.NEUTRAL_20 },
  image: { width: 88, height: 88 },
  name: { marginTop: 4 },
});
