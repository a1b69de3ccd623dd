/*
 * Renders one entry of a sheet or menu from a data object: an icon or image, a title and
 * optionally a switch. The whole line is pressable and calls the item's `onPress`, while the
 * switch reports its new value separately through `onSwitch`. The component keeps no state, so the
 * switch's position comes from the item. It is memoized, so changes must arrive as a new item
 * object; mutating the old one doesn't render it again.
 */
import { memo } from 'react';
import { type ColorValue, Image, type ImageSourcePropType, StyleSheet, Switch, View } from 'react-native';
import { Icon } from '../icons/Icon';
import type { IconNameValue } from '../icons/iconGlyphMap';
import { Colors } from '../theme/colors';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';

/** An entry of a sheet or menu. */
export interface SelectorItemData {
  /**
   * Only used for the test ID, together with the index: `share` at index 2 gives `share_2`, and an
   * entry without an ID gives `_2`.
   */
  id?: string;
  title: string;
  icon?: IconNameValue;
  /** Replaces the icon. */
  image?: ImageSourcePropType;
  iconColor?: ColorValue;
  iconSize?: number;
  onPress?: () => void;
  /** Shows a divider below the entry. */
  line?: boolean;
  /** Hides the entry. */
  disable?: boolean;
  /** Disables the entry and says that the feature is unavailable. */
  unavailable?: boolean;
  /**
   * Without it, no switch is drawn, even if `switchValue` or `onSwitch` is set.
   */
  canSwitch?: boolean;
  /**
   * A missing value counts as off.
   */
  switchValue?: boolean;
  /**
   * Has to lead to a new `switchValue`, because the switch is controlled.
   */
  onSwitch?: (value: boolean) => void;
}

interface SelectorItemProps {
  item: SelectorItemData;
  index: number;
}

export const SelectorItem = memo(function SelectorItem({ item, index }: SelectorItemProps) {
  if (item.disable) return null;
  // Only the title and the notice are greyed out here; the icon keeps the item's own colour.
  const titleColor = item.unavailable ? Colors.NEUTRAL_40 : Colors.NEUTRAL;
  return (
    <ScaleTouchable
      testID={`${item.id ?? ''}_${index}`}
      disabled={item.unavailable}
      onPress={() => item.onPress?.()}
      accessibilityLabel={item.title}
      style={styles.entry}
    >
      <View style={styles.line}>
        {item.image ? (
          <Image source={item.image} style={styles.image} />
        ) : (
          <View style={styles.icon}>
            <Icon name={item.icon} size={item.iconSize} color={item.iconColor} />
          </View>
        )}
        <View style={styles.title}>
          <View style={styles.texts}>
            <Text color={titleColor}>{item.title}</Text>
            {item.unavailable && (
              <Text type="caption" italic color={Colors.NEUTRAL_40}>
                This feature is now unavailable.
              </Text>
            )}
          </View>
          {item.canSwitch && (
            // In browsers, pressing the switch would also press the entry.
            <View {...({ onClick: (press: Event) => press.stopPropagation() } as object)}>
              <Switch
                value={!!item.switchValue}
                onValueChange={item.onSwitch}
                accessibilityLabel={item.title}
                trackColor={{ false: Colors.NEUTRAL_20, true: Colors.SECONDARY_50 }}
                thumbColor={item.switchValue ? Colors.SECONDARY_100 : Colors.WHITE}
                {...({ activeThumbColor: Colors.SECONDARY_100 } as object)}
              />
            </View>
          )}
        </View>
      </View>
      {item.line && <View style={styles.divider} />}
    </ScaleTouchable>
  );
});

/**
 * Images and icons both take a column 24 wide, so titles line up in a list that mixes them.
 * `flexShrink` on the texts lets a long title wrap instead of pushing the switch out of the line.
 */
const styles = StyleSheet.create({
  entry: { paddingHorizontal: 24 },
  line: { flexDirection: 'row', alignItems: 'center', paddingVertical: 20 },
  image: { width: 24, height: 24, resizeMode: 'contain' },
  icon: { width: 24, alignItems: 'center' },
  title: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginLeft: 12 },
  texts: { flexShrink: 1 },
  divider: { height: 1, backgroundColor: Colors.NEUTRAL_20, alignSelf: 'stretch' },
});
