import type { ReactNode } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformInfo';
import { NavigationService } from '@/state/navigation/navigationService';
import { Colors } from '@/ui/theme/colors';
import { MODAL_SHARE_WIDTH } from '@/ui/theme/metrics';

interface ShareCardProps {
  /** Called on a tap outside the card. Only on tablets. */
  onPressOutside?: () => void;
  children: ReactNode;
}

/** Container of the share screens: full screen on phones, a card on tablets. */
export function ShareCard({ onPressOutside = NavigationService.goBack, children }: ShareCardProps) {
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  if (!isTablet()) return <View style={[styles.page, { paddingBottom: bottom }]}>{children}</View>;
  return (
    <View style={styles.backdrop}>
      <Pressable
        accessibilityLabel="Close"
        tabIndex={-1}
        onPress={() => onPressOutside()}
        style={StyleSheet.absoluteFill}
      />
      <View style={[styles.card, { height: height * 0.75 }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.NEUTRAL_OPACITY(0.7) },
  card: {
    width: MODAL_SHARE_WIDTH,
    maxWidth: '100%',
    paddingTop: 8,
    borderRadius: 8,
    backgroundColor: Colors.WHITE,
    overflow: 'hidden',
  },
});
