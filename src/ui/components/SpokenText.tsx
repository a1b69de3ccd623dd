import { StyleSheet } from 'react-native';
import { Text } from './Text';

/** Read out whenever it changes, and never seen. It must be there before there is anything to say. */
export const SpokenText = ({ children }: { children?: string }) => (
  <Text accessibilityLiveRegion="polite" style={styles.spoken}>
    {children}
  </Text>
);

const styles = StyleSheet.create({
  spoken: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});
