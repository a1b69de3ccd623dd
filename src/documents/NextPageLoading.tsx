import { StyleSheet, View } from 'react-native';
import { LoadingIcon } from '@/ui/components/Loading';

/** Below the last document while more are on their way. */
export const NextPageLoading = () => (
  <View style={styles.line}>
    <LoadingIcon style={styles.icon} />
  </View>
);

const styles = StyleSheet.create({
  line: { alignItems: 'center', marginTop: 16 },
  icon: { width: 24, height: 24 },
});
