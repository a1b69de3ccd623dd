import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { PageFrame, preparePageFrame } from './PageFrame';
import { engineFrame } from './pdfEngine';

const START_SETTLED_MS = 1500;

/** Once at the root: has the engine at hand, for the first document and for work on files in the background. */
export function PdfEngineFrame() {
  const connection = useSyncExternalStore(engineFrame.subscribe, engineFrame.getConnection);

  useEffect(() => {
    // The first screen goes first.
    const timer = setTimeout(preparePageFrame, START_SETTLED_MS);
    return () => clearTimeout(timer);
  }, []);

  if (!connection) return null;
  return (
    <View style={styles.hidden} pointerEvents="none" aria-hidden>
      <PageFrame isHidden onMessage={(message, post) => connection.receive(message, post)} />
    </View>
  );
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', width: 1, height: 1, opacity: 0 } });
