/*
 * Lays out one settings entry: an optional icon, a text with an optional subtext, and something on
 * the right. The content is built once and then wrapped in either a plain view or a touchable,
 * depending on `onPress`. Callers use the same entry for links, for radio-like choices and for
 * rows that hold a control of their own.
 */
import { memo, type ReactNode } from 'react';
import { type ColorValue, StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';
import { Colors } from '@/ui/theme/colors';

interface SectionItemProps {
  text: string;
  subText?: ReactNode;
  iconLeft?: IconNameValue;
  iconLeftColor?: ColorValue;
  /** An icon name or a custom element. */
  iconRight?: IconNameValue | ReactNode;
  onPress?: () => void;
  /** Greys out the text, but the entry can still be pressed. */
  disabled?: boolean;
  /** For entries that work like radio buttons. */
  isChosen?: boolean;
  /**
   * Draws lines above and below, whereas `isBorderedBottom` draws just the lower one.
   */
  isBordered?: boolean;
  isBorderedBottom?: boolean;
}

/** An entry of the settings. It can't be pressed without `onPress`. */
export const SectionItem = memo(function SectionItem({
  text,
  subText,
  iconLeft,
  iconLeftColor,
  iconRight,
  onPress,
  disabled,
  isChosen,
  isBordered,
  isBorderedBottom,
}: SectionItemProps) {
  // A string in `iconRight` is taken as the name of an icon, so a caller who wants words there has
  // to pass an element, as `SettingLanguage` does with its `Text`.
  const content = (
    <>
      {iconLeft && (
        <View style={styles.left}>
          <Icon name={iconLeft} color={iconLeftColor} />
        </View>
      )}
      <View style={styles.texts}>
        <Text type="body2_medium" color={disabled ? Colors.NEUTRAL_30 : undefined}>
          {text}
        </Text>
        {!!subText && (
          <Text type="caption" color={disabled ? Colors.NEUTRAL_30 : Colors.NEUTRAL_60}>
            {subText}
          </Text>
        )}
      </View>
      {typeof iconRight === 'string' ? <Icon name={iconRight as IconNameValue} /> : iconRight}
    </>
  );
  const style = [styles.item, isBordered && styles.bordered, isBorderedBottom && styles.borderedBottom];
  // This branch ignores `isChosen`, because a plain view here carries no accessibility state.
  if (!onPress) return <View style={style}>{content}</View>;
  // The arrow function keeps the press event from reaching `onPress`, whose type takes no
  // arguments. A `scale` of 1 leaves the wide row at its full size.
  return (
    <ScaleTouchable scale={1} accessibilityState={{ selected: isChosen }} style={style} onPress={() => onPress()}>
      {content}
    </ScaleTouchable>
  );
});

/**
 * Declared before `styles`, which spreads it while the module loads.
 */
const line = { borderColor: Colors.NEUTRAL_20 };

const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingHorizontal: 24, paddingVertical: 12 },
  left: { marginRight: 16 },
  texts: { flex: 1, marginRight: 16 },
  bordered: { borderTopWidth: 1, borderBottomWidth: 1, ...line },
  borderedBottom: { borderBottomWidth: 1, ...line },
});
