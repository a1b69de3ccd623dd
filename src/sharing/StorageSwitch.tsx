/*
 * Offers a switch that uploads a document still held in a cloud drive, and renders nothing for
 * other documents. The switch shows a running upload, not a saved setting.
 */
import { useState } from 'react';
import { StyleSheet, Switch, View } from 'react-native';
import { isInCloudDrive, storeForSharing } from '@/cloud/storeCloudDocument';
import type { DocumentDetail } from '@/state/document/documentState';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

const TITLE = 'Enable sharing link';

/** Uploads a document from its cloud drive, so that it can be shared by link. */
export function StorageSwitch({ document }: { document: DocumentDetail }) {
  const [isOn, setIsOn] = useState(false);
  // Stays below `useState`, since hooks must run in the same order on every render.
  if (!isInCloudDrive(document)) return null;

  const store = async () => {
    // Turned on before the wait, which also disables the switch, so a second press can't start
    // another upload.
    setIsOn(true);
    await storeForSharing(document);
    setIsOn(false);
  };
  return (
    <View style={styles.panel}>
      <View style={styles.line}>
        <Text type="body2_medium">{TITLE}</Text>
        <Switch value={isOn} onValueChange={store} disabled={isOn} accessibilityLabel={TITLE} />
      </View>
      <Text type="caption" gray>
        This file will be uploaded to Tavix storage
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: 4, padding: 16, borderRadius: 8, backgroundColor: Colors.NEUTRAL_10 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
