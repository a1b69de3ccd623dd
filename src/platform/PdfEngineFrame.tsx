import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useObservable } from './observableValue';
import { PageFrame, preparePageFrame } from './PageFrame';
import { engineConnection } from './pdfEngine';

const PREPARE_DELAY_MS = 500;

interface Props {
  /** The person can already choose a document. Started earlier, the engine would hold up the first screens. */
  isListShown: boolean;
  /** One opens as soon as it can. */
  isDocumentNext: boolean;
}

/** Once at the root: has the engine at hand, for the first document and for work on files in the background. */
export function PdfEngineFrame({ isListShown, isDocumentNext }: Props) {
  const connection = useObservable(engineConnection);

  useEffect(() => {
    if (!isListShown) return;
    const timer = setTimeout(preparePageFrame, PREPARE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isListShown]);

  useEffect(() => {
    if (isDocumentNext) preparePageFrame();
  }, [isDocumentNext]);

  if (!connection) return null;
  return (
    <View style={styles.hidden} pointerEvents="none" aria-hidden>
      <PageFrame isHidden onMessage={(message, post) => connection.receive(message, post)} />
    </View>
  );
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', width: 1, height: 1, opacity: 0 } });
