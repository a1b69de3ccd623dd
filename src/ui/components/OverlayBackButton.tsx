import { type ColorValue, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '../icons/Icon';
import { ScaleTouchable } from './ScaleTouchable';

interface OverlayBackButtonProps {
  color?: ColorValue;
  onPress: () => void;
}

/** Lets the user leave a loading screen or overlay. In the position of the viewer's own back button. */
export function OverlayBackButton({ color, onPress }: OverlayBackButtonProps) {
  const { top } = useSafeAreaInsets();
  return (
    <ScaleTouchable onPress={onPress} accessibilityLabel="Back" style={[styles.button, { top }]}>
      <Icon name="basic-chevron-left" color={color} />
    </ScaleTouchable>
  );
}

const styles = StyleSheet.create({
  // Above the overlay.
  button: { position: 'absolute', left: 0, padding: 12, zIndex: 1000 },
});
