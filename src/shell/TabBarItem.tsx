/*
 * Draws one tab as an icon above a title. It holds no state, and `isFocused` is only announced to
 * screen readers, so the caller must show focus through `iconColor` and `titleStyle`.
 */
import type { ColorValue, StyleProp, TextStyle, ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';

interface Props {
  icon: IconNameValue;
  iconColor: ColorValue;
  title: string;
  isFocused?: boolean;
  titleStyle?: StyleProp<TextStyle>;
  /**
   * Applied after the item's own style, so it can override the flex and centring.
   */
  containerStyle?: StyleProp<ViewStyle>;
  onPress?: () => void;
}

export const TabBarItem = ({ icon, iconColor, title, isFocused, titleStyle, containerStyle, onPress }: Props) => (
  <ScaleTouchable
    accessibilityRole="tab"
    accessibilityState={{ selected: isFocused }}
    style={[styles.item, containerStyle]}
    onPress={() => onPress?.()}
  >
    <Icon name={icon} color={iconColor} />
    <Text type="small" style={[styles.title, titleStyle]}>
      {title}
    </Text>
  </ScaleTouchable>
);

const styles = StyleSheet.create({
  item: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  title: { marginTop: 2 },
});
