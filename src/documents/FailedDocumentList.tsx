/*
 * Shows an error notice with a retry button when `useHasFailed` reports a failure, and nothing
 * otherwise, so a parent can render it without checking first. Loading again is left entirely to
 * `onRetry`; this component does not clear the failure itself.
 */
import { StyleSheet } from 'react-native';
import { Button } from '@/ui/components/Button';
import { ListNotice } from '@/ui/components/ListNotice';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useHasFailed } from '@/ui/useHasFailed';

/** In place of a list whose first page was refused. */
export function FailedDocumentList({ onRetry }: { onRetry: () => void }) {
  const hasFailed = useHasFailed();
  if (!hasFailed) return null;
  return (
    <ListNotice image={ImageAssets.INTERNAL_ERROR} text="Something went wrong. Please try again!">
      <Button type="secondary" label="Try again" onPress={onRetry} style={styles.button} />
    </ListNotice>
  );
}

const styles = StyleSheet.create({ button: { marginTop: 24, paddingHorizontal: 24 } });
