import { StyleSheet, View } from 'react-native';
import { useObservable } from '../basics/observableValue';
import { PageFrame } from './PageFrame';
import { engineConnection } from './pdfEngine';

/** Rendered once, at the root: the hidden frame for background work on files. */
export function PdfEngineFrame() {
  const connection = useObservable(engineConnection);
  if (!connection) return null;
  return (
    <View style={styles.hidden} pointerEvents="none" aria-hidden>
      <PageFrame isHidden onMessage={(message, post) => connection.receive(message, post)} />
    </View>
  );
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', width: 1, height: 1, opacity: 0 } });
