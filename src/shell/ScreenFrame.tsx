import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { showScreen } from '@/platform/screenFocus';

/** Around every screen: only the one in front can be reached. */
export function ScreenFrame({ children }: { children: ReactNode }) {
  const view = useRef<View>(null);
  const isFocused = useIsFocused();
  useLayoutEffect(() => (isFocused && view.current ? showScreen(view.current) : undefined), [isFocused]);
  return (
    <View ref={view} style={styles.frame}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
