import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Colors } from '../theme/colors';

interface ContainerModalProps {
  children: ReactNode;
  stylesWrapper?: StyleProp<ViewStyle>;
}

/** Two thirds of the short side on tablets, a little more lying down. */
export function useTabletCardWidth() {
  const { width, height } = useWindowDimensions();
  return (Math.min(width, height) * 2) / 3 + (width > height ? 40 : 0);
}

/** The white card inside every dialog. */
export function ContainerModal({ children, stylesWrapper }: ContainerModalProps) {
  const { width, height } = useWindowDimensions();
  const tabletWidth = useTabletCardWidth();
  const size = isTablet() ? { width: tabletWidth, padding: 40 } : { width: Math.min(width, height) - 64, padding: 24 };
  return <View style={[styles.card, size, stylesWrapper]}>{children}</View>;
}

const styles = StyleSheet.create({
  card: { alignSelf: 'center', borderRadius: 8, backgroundColor: Colors.WHITE },
});
