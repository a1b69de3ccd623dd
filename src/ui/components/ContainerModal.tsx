import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Colors } from '../theme/colors';

interface ContainerModalProps {
  children: ReactNode;
  stylesWrapper?: StyleProp<ViewStyle>;
}

const PHONE_WIDTH = 375;
const PHONE_MARGIN = 32;

/** Two thirds of the window's shorter side, and a little more in landscape, but never narrower than on a phone. */
export function useTabletCardWidth() {
  const { width, height } = useWindowDimensions();
  const wanted = (Math.min(width, height) * 2) / 3 + (width > height ? 40 : 0);
  return Math.max(wanted, Math.min(width, PHONE_WIDTH) - 2 * PHONE_MARGIN);
}

/** White card inside every dialog. Scrolls if the content doesn't fit in the window. */
export function ContainerModal({ children, stylesWrapper }: ContainerModalProps) {
  const { width, height } = useWindowDimensions();
  const tabletWidth = useTabletCardWidth();
  const cardWidth = isTablet() ? tabletWidth : Math.min(width, height) - 2 * PHONE_MARGIN;
  return (
    <View style={[styles.card, { width: cardWidth }]}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={[styles.content, stylesWrapper]}>
        {children}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignSelf: 'center', maxHeight: '90%', borderRadius: 8, backgroundColor: Colors.WHITE },
  content: { padding: isTablet() ? 40 : 24 },
});
