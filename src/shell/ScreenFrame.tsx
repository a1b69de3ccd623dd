import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { showScreen } from '@/platform/screen/screenFocus';
import { ErrorBoundary } from '@/ui/components/ErrorBoundary';
import { FailedScreen } from './FailedScreen';

/** Wraps every screen. Only the focused one is accessible, and an error in one doesn't affect the others. */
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
