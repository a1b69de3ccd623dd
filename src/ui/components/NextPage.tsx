/*
 * Decides what stands below the last row of a paged list: a spinner, a retry line or nothing.
 * `PagedList` renders it as its footer and passes its own `onEndReached` as the retry.
 */
import { StyleSheet, View } from 'react-native';
import { Colors } from '../theme/colors';
import { useHasFailed } from '../useHasFailed';
import { LoadingIcon } from './Loading';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';

interface NextPageProps {
  isLoading?: boolean;
  /** True if the next page was requested but hasn't loaded. */
  isMissing: boolean;
  onRetry: () => void;
}

/**
 * `isMissing` alone doesn't prove a failure, since a page that was only just requested is missing
 * too. `useHasFailed` settles that.
 */
function MissingPage({ onRetry }: Pick<NextPageProps, 'onRetry'>) {
  if (!useHasFailed()) return null;
  return (
    <ScaleTouchable onPress={onRetry} style={styles.retry}>
      <Text gray center>
        More could not be loaded.{' '}
        <Text type="body2_medium" color={Colors.PRIMARY}>
          Try again
        </Text>
      </Text>
    </ScaleTouchable>
  );
}

/** Footer of a list that has more pages. */
export function NextPage({ isLoading, isMissing, onRetry }: NextPageProps) {
  // Checked first, so that a retry shows the spinner although the page is still missing.
  if (isLoading) {
    return (
      <View style={styles.line}>
        <LoadingIcon style={styles.icon} />
      </View>
    );
  }
  return isMissing ? <MissingPage onRetry={onRetry} /> : null;
}

const styles = StyleSheet.create({
  line: { alignItems: 'center', marginTop: 16 },
  icon: { width: 24, height: 24 },
  retry: { paddingVertical: 16, paddingHorizontal: 24 },
});
