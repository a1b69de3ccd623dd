/*
 * Draws the top bar of the upload sheet, with a title that sums up the entries. While files are
 * left or after a failure, pressing the bar calls `handleClickHeader`. The close button appears
 * only once nothing is running and something has failed; if everything succeeded, the bar can't be
 * pressed at all.
 */
import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TAB_BAR_HEIGHT } from '@/ui/components/tabBarHeight';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import type { UploadEntry } from './uploadQueue';

/** Covers the tab bar, so it needs the same height, safe area included. */
export const HEIGHT_UPLOAD_HEADER = TAB_BAR_HEIGHT;

interface UploadingHeaderProps {
  entries: readonly UploadEntry[];
  handleClickHeader: () => void;
  onClose: () => void;
}

/**
 * Unfinished files take priority over results. One waiting, one uploading and three succeeded give
 * "Uploading 2 files". Later, four succeeded and one failed give "4 completed, 1 failed".
 */
function uploadTitle(entries: readonly UploadEntry[]) {
  // Counts the entries that are in one of the given states.
  const count = (...states: UploadEntry['state'][]) => entries.filter(({ state }) => states.includes(state)).length;
  const left = count('waiting', 'uploading');
  if (left) return `Uploading ${left} ${left === 1 ? 'file' : 'files'}`;
  const failed = count('failed');
  return `${count('succeeded')} completed${failed ? `, ${failed} failed` : ''}`;
}

/**
 * `memo` only saves work if the parent passes the same handlers and the same `entries` array
 * again.
 */
export const UploadingHeader = memo(function UploadingHeader({
  entries,
  handleClickHeader,
  onClose,
}: UploadingHeaderProps) {
  // Also true for an empty list, which then reads "0 completed" and can't be pressed.
  const isFinished = entries.every(({ state }) => state === 'succeeded' || state === 'failed');
  const hasFailure = entries.some(({ state }) => state === 'failed');
  return (
    <Pressable
      style={styles.header}
      onPress={handleClickHeader}
      disabled={isFinished && !hasFailure}
      accessibilityRole="button"
      accessibilityLabel={uploadTitle(entries)}
    >
      <View style={styles.grabBar} />
      <View style={styles.line}>
        <Text type="body1" style={styles.title}>
          {uploadTitle(entries)}
        </Text>
        {isFinished && hasFailure && (
          <ScaleTouchable onPress={onClose} accessibilityLabel="Close">
            <Icon name="basic-close" />
          </ScaleTouchable>
        )}
      </View>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  header: { height: HEIGHT_UPLOAD_HEADER, paddingHorizontal: 24, borderBottomWidth: 1, borderColor: Colors.NEUTRAL_10 },
  grabBar: {
    width: 56,
    height: 4,
    marginTop: 8,
    borderRadius: 2,
    alignSelf: 'center',
    backgroundColor: Colors.NEUTRAL_20,
  },
  line: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
});
