/*
 * Starts an upload when mounted and shows its progress, or a failure message with a button that
 * runs the same upload again. One state value selects the view, and both the first attempt and the
 * retry go through `start`.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { storeCloudDocument } from '@/cloud/storeCloudDocument';
import type { DocumentDetail } from '@/state/document/documentState';
import { Button } from '@/ui/components/Button';
import { ProgressRing } from '@/ui/components/ProgressRing';
import { Text } from '@/ui/components/Text';
import { UPLOAD_FAILED_MESSAGE } from '@/upload/uploadConstants';

/** Uploads a document's file from its cloud drive. Then `LinkSettings` shows the link instead. */
export function StorageUploadProgress({ document }: { document: DocumentDetail }) {
  // Uploaded part of the file, from 0 to 1. Undefined, not 0, selects the failure view, so an
  // upload that has just begun still shows the ring.
  const [share, setShare] = useState<number>();
  const start = async () => {
    setShare(0);
    if (!(await storeCloudDocument(document, { onProgress: setShare }))) setShare(undefined);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: starts once
  useEffect(() => void start(), []);

  if (share === undefined) {
    return (
      <View style={styles.content}>
        <Text center>{UPLOAD_FAILED_MESSAGE}</Text>
        <Button type="secondary" label="Try again" onPress={start} />
      </View>
    );
  }
  // A share of 0.256 is announced as 26, while the ring gets the unrounded 25.6.
  return (
    <View
      style={[styles.content, styles.waiting]}
      accessibilityRole="progressbar"
      accessibilityLabel="Uploading to Tavix storage"
      accessibilityValue={{ now: Math.round(share * 100), min: 0, max: 100 }}
    >
      <ProgressRing percent={share * 100} size={68} stroke={8} symbolSize={26} />
      <Text>Loading...</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: 16, padding: 24 },
  waiting: { alignItems: 'center' },
});
