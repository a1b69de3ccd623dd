/*
 * Centres its children in a rounded, padded card on tablets and returns them as they are on
 * phones, so the style props only have an effect on tablets. The card's width comes from the same
 * hook that sizes dialogs there.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Colors } from '../theme/colors';
import { useTabletCardWidth } from './ContainerModal';

interface ContainerComponentProps {
  children: ReactNode;
  disableShadow?: boolean;
  whiteBackground?: boolean;
  stylesWrapper?: StyleProp<ViewStyle>;
}

/** Shows the content in a card on tablets, and without one on phones. */
export function ContainerComponent({
  children,
  disableShadow,
  whiteBackground,
  stylesWrapper,
}: ContainerComponentProps) {
  // Called before the early return because hooks must run in the same order on every render. An
  // 810 by 1080 window gives 810 * 2 / 3 = 540, and 580 after a turn to landscape.
  const width = useTabletCardWidth();
  if (!isTablet()) return children;
  return (
    <View
      style={[styles.card, { width }, whiteBackground && styles.white, !disableShadow && styles.shadow, stylesWrapper]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignSelf: 'center', borderRadius: 8, padding: 40 },
  white: { backgroundColor: Colors.WHITE },
  shadow: {
    shadowColor: Colors.SECONDARY_100,
    shadowOffset: { width: 0, height: 4 },
    shadowOpacity: 0.16,
    shadowRadius: 16,
    elevation: 4,
  },
});
