import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { isAndroid } from '@/platform/platformInfo';
import { Colors } from '@/ui/theme/colors';

/**
 * Applies the safe area insets, on iOS only at the sides, because screens handle the top and bottom themselves.
 * Children see the applied insets as 0.
 */
export function ScreenArea({ children }: { children: ReactNode }) {
  const { top, bottom, left, right } = useSafeAreaInsets();
  const kept = isAndroid ? { top, bottom } : { top: 0, bottom: 0 };
  const remaining = { top: top - kept.top, bottom: bottom - kept.bottom, left: 0, right: 0 };
  const padding = { paddingTop: kept.top, paddingBottom: kept.bottom, paddingLeft: left, paddingRight: right };
  return (
    <View style={[styles.area, padding]}>
      <SafeAreaInsetsContext value={remaining}>{children}</SafeAreaInsetsContext>
    </View>
  );
}

const styles = StyleSheet.create({ area: { flex: 1, backgroundColor: Colors.WHITE } });
