import type { RouteProp } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { addBackHandler } from '@/platform/backKey';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { Colors } from '@/ui/theme/colors';
import { DocumentOpening } from './openDocument';
import type { DocumentLoadingParams } from './openingParams';

type Params = { document_loading: DocumentLoadingParams | undefined };

/** What is seen until the document opens. The opening itself leaves the screen, whatever its end. */
function Opening({ params }: { params: DocumentLoadingParams }) {
  const [opening] = useState(() => new DocumentOpening(params));
  useEffect(() => addBackHandler(() => true), []);
  useEffect(() => {
    void opening.run();
    return () => opening.stop();
  }, [opening]);

  return (
    <View style={styles.page} accessibilityRole="progressbar" accessibilityLabel="Loading">
      <TavixLoadingIcon style={styles.icon} />
    </View>
  );
}

/** A link may name another document while this one still loads. */
export const DocumentLoading = ({ route: { params = {} } }: { route: RouteProp<Params> }) => (
  <Opening key={params.documentId ?? params.urlLocal} params={params} />
);

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.WHITE },
  icon: { width: 48, height: 48 },
});
