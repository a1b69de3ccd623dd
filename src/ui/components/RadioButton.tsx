/*
 * Shows one radio option as a pressable line with a ring, a label and an optional description. A
 * press only reports the option's value through `onChangeValue`; the parent has to pass a new
 * `isSelected` before anything changes on screen. `Ring` then switches its border colour at once
 * and scales the dot in or out.
 */
import { useEffect, useState } from 'react';
import { Animated, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Touchable } from '@/platform/screen/Touchable';
import { Colors } from '../theme/colors';
import { nativeDriver } from '../theme/motion';
import { Text } from './Text';

export interface RadioButtonProps<Value extends string = string> {
  /**
   * Passed to `onChangeValue` on a press. Without it, the handler gets an empty string.
   */
  value?: Value;
  label?: string;
  /**
   * An empty string counts as missing, so no blank line is drawn.
   */
  description?: string;
  isSelected?: boolean;
  disabled?: boolean;
  onChangeValue?: (value: Value) => void;
  containerStyle?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
}

function Ring({ isSelected }: { isSelected: boolean }) {
  // Starts at the final scale for the initial state, so an option that is selected from the
  // beginning shows its dot without growing it.
  const [dot] = useState(() => new Animated.Value(isSelected ? 1 : 0));
  useEffect(() => {
    Animated.timing(dot, { toValue: isSelected ? 1 : 0, duration: 150, useNativeDriver: nativeDriver }).start();
  }, [dot, isSelected]);
  return (
    <View style={[styles.ring, isSelected && styles.selectedRing]}>
      <Animated.View style={[styles.dot, { transform: [{ scale: dot }] }]} />
    </View>
  );
}

/** Controlled: it only changes with `isSelected`. */
export function RadioButton<Value extends string = string>({
  value = '' as Value,
  label,
  description,
  isSelected = false,
  disabled,
  onChangeValue,
  containerStyle,
  labelStyle,
}: RadioButtonProps<Value>) {
  // The opacity is set on a wrapper, so it dims ring and texts together and `containerStyle` can't
  // override it.
  return (
    <View style={disabled && styles.disabled}>
      <Touchable
        accessibilityRole="radio"
        accessibilityState={{ checked: isSelected, disabled }}
        aria-checked={isSelected}
        accessibilityLabel={label}
        activeOpacity={1}
        disabled={disabled}
        onPress={() => onChangeValue?.(value)}
        style={[styles.line, containerStyle]}
      >
        <Ring isSelected={isSelected} />
        <View style={styles.texts}>
          <Text type="body2_medium" style={labelStyle}>
            {label}
          </Text>
          {!!description && <Text gray>{description}</Text>}
        </View>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  disabled: { opacity: 0.5 },
  line: { flexDirection: 'row', alignItems: 'center' },
  ring: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    borderColor: Colors.NEUTRAL_30,
    backgroundColor: Colors.WHITE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  selectedRing: { borderColor: Colors.SECONDARY_100 },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: Colors.SECONDARY_100 },
  texts: { flex: 1, marginLeft: 12, paddingVertical: 16 },
});
