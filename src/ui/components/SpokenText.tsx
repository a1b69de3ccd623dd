import { StyleSheet } from 'react-native';
import { Text } from './Text';

/** Invisible live region for screen readers. Mount it empty, because they only announce changes. */
export const SpokenText = ({ children }: { children?: string }) => (
  <Text accessibilityLiveRegion="polite" style={styles.spoken}>
    {children}
  </Text>
);

const styles = StyleSheet.create({
  spoken: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});
