/*
 * Draws one bordered row with an optional icon, a caption above its value, and an optional action
 * text at the end. The whole row is a single touch target, so the action text has no press handler
 * of its own. With `disable`, the row ignores presses, greys its value and hides its border.
 */
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

interface Props {
  label: string;
  value?: string;
  textButton?: string;
  /**
   * Runs on a press anywhere in the row. Without it, a press does nothing.
   */
  onPress?: () => void;
  disable?: boolean;
  renderIcon?: () => ReactNode;
}

/** An entry of the profile, with an optional action. */
export function ButtonProfile({ label, value, textButton, onPress, disable, renderIcon }: Props) {
  // The action text gets at most a third of the window, such as 130 of 390, so that a long
  // translation can't squeeze out the label and value.
  const { width } = useWindowDimensions();
  return (
    <ScaleTouchable
      scale={1}
      disabled={disable}
      onPress={() => onPress?.()}
      style={[styles.box, disable && styles.plain]}
    >
      {renderIcon?.()}
      <View style={styles.texts}>
        <Text type="caption" numberOfLines={1} color={Colors.NEUTRAL_50}>
          {label}
        </Text>
        <Text numberOfLines={1} color={disable ? Colors.NEUTRAL_50 : undefined}>
          {value}
        </Text>
      </View>
      {!!textButton && (
        <Text type="body2_medium" numberOfLines={1} color={Colors.PRIMARY} style={{ maxWidth: width / 3 }}>
          {textButton}
        </Text>
      )}
    </ScaleTouchable>
  );
}

/**
 * The plain border is transparent rather than absent. It keeps its width of 1, so the content
 * stays put when `disable` changes.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
    borderRadius: 8,
  },
  plain: { borderColor: Colors.TRANSPARENT },
  texts: { flex: 1 },
});
