import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useObservable } from '../basics/observableValue';
import { PageFrame, preparePageFrame } from './PageFrame';
import { engineConnection } from './pdfEngine';

const PREPARE_DELAY_MS = 500;

interface Props {
  /** True once the user can choose a document. Starting the PDF engine earlier would delay the first screens. */
  isListShown: boolean;
  /** True if a document opens as soon as the app is ready. */
  isDocumentNext: boolean;
}

/**
 * Rendered once, at the root. Prepares the viewer page for the first document and renders the hidden frame for
 * background work on files.
 */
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
