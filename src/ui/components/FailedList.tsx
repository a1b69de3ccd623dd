/*
 * Shows a picture, a message and a retry button, but only while `useHasFailed` returns true.
 * Otherwise it renders nothing, so a list can include it before it is known whether loading
 * failed.
 */
import { StyleSheet } from 'react-native';
import { ImageAssets } from '../images/imageAssets';
import { useHasFailed } from '../useHasFailed';
import { Button } from './Button';
import { ListNotice } from './ListNotice';

/** Shown instead of a list whose first page failed to load. */
export function FailedList({ onRetry }: { onRetry: () => void }) {
  const hasFailed = useHasFailed();
  if (!hasFailed) return null;
  return (
    <ListNotice image={ImageAssets.INTERNAL_ERROR} text="Something went wrong. Please try again!">
      <Button type="secondary" label="Try again" onPress={onRetry} style={styles.button} />
    </ListNotice>
  );
}

const styles = StyleSheet.create({ button: { marginTop: 24, paddingHorizontal: 24 } });
