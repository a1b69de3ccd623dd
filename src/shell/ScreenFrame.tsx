import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { showScreen } from '@/platform/screenFocus';
import { ErrorBoundary } from '@/ui/components/ErrorBoundary';
import { FailedScreen } from './FailedScreen';

/** Around every screen: only the one in front can be reached, and an error in one leaves the others working. */
export function ScreenFrame({ children }: { children: ReactNode }) {
  const view = useRef<View>(null);
  const isFocused = useIsFocused();
  useLayoutEffect(() => (isFocused && view.current ? showScreen(view.current) : undefined), [isFocused]);
  return (
    <View ref={view} style={styles.frame}>
      <ErrorBoundary renderFallback={(retry) => <FailedScreen onRetry={retry} />}>{children}</ErrorBoundary>
    </View>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
