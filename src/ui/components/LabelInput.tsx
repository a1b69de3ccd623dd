/*
 * Puts an optional label above its children without a wrapping view, so both take part directly in
 * the caller's layout.
 */
import { memo, type ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { Text } from './Text';

interface LabelInputProps {
  /**
   * An empty string draws no label and leaves no gap.
   */
  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  children: ReactNode;
}

export const LabelInput = memo(function LabelInput({ label, labelStyle, children }: LabelInputProps) {
  return (
    <>
      {!!label && (
        <Text type="body2_medium" style={[{ marginTop: 16, marginBottom: 8 }, labelStyle]}>
          {label}
        </Text>
      )}
      {children}
    </>
  );
});
