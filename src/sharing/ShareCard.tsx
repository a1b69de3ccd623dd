import type { ReactNode } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformInfo';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { Colors } from '@/ui/theme/colors';
import { MODAL_SHARE_WIDTH } from '@/ui/theme/metrics';
import { useTabletWidth } from '@/ui/useTabletWidth';

/** Leaves room for the people between the header and the buttons. Lower windows are filled. */
const MIN_HEIGHT = 560;

interface ShareCardProps {
  /** Called on a tap outside the card. Only on tablets. */
  onPressOutside?: () => void;
  children: ReactNode;
}

/** Container of the share screens: full screen on phones, a card on tablets. */
export function ShareCard({ onPressOutside, children }: ShareCardProps) {
  const goBack = useGoBack();
  const { height } = useWindowDimensions();
  const width = useTabletWidth(MODAL_SHARE_WIDTH);
  const { bottom } = useSafeAreaInsets();
  if (!isTablet()) return <View style={[styles.page, { paddingBottom: bottom }]}>{children}</View>;
  return (
    <View style={styles.backdrop}>
      <Pressable
        accessibilityLabel="Close"
        tabIndex={-1}
        onPress={onPressOutside ? () => onPressOutside() : goBack}
        style={StyleSheet.absoluteFill}
      />
      <View style={[styles.card, { width, height: Math.max(height * 0.75, MIN_HEIGHT) }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.NEUTRAL_OPACITY(0.7) },
  card: {
    maxWidth: '100%',
    maxHeight: '100%',
    paddingTop: 8,
    borderRadius: 8,
    backgroundColor: Colors.WHITE,
    overflow: 'hidden',
  },
});
