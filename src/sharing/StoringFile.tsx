/*
 * Uploads the open document when mounted and shows a rounded percentage, or an error with a retry
 * button. No document is passed to `storeCloudDocument`, only the progress callback.
 */
import { useCallback, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { storeCloudDocument } from '@/cloud/storeCloudDocument';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { STORING_FAILED } from '@/upload/uploadConstants';

/** Brings the open document's file out of its cloud drive. What comes next shows by itself. */
export function StoringFile() {
  const [share, setShare] = useState<number>();
  const start = useCallback(async () => {
    // Resets the progress first, so a retry leaves the error view at once.
    setShare(0);
    if (!(await storeCloudDocument({ onProgress: setShare }))) setShare(undefined);
  }, []);
  // `start` has no dependencies and keeps its identity, so this runs once per mount; `void` keeps
  // the promise from being taken as a cleanup function.
  useEffect(() => void start(), [start]);

  if (share === undefined) {
    return (
      <View style={styles.content}>
        <Text center>{STORING_FAILED}</Text>
        <Button type="secondary" label="Try again" onPress={start} />
      </View>
    );
  }
  return (
    <View style={styles.content} accessibilityRole="progressbar" accessibilityLabel="Uploading to Tavix storage">
      <ActivityIndicator size={48} color={Colors.SECONDARY_100} />
      <Text center>{`${Math.round(share * 100)}%`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ content: { gap: 16, padding: 24 } });
