import type { RouteProp } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { Colors } from '@/ui/theme/colors';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import type { DocumentLoadingParams } from '../openingParams';
import { DocumentOpening } from './openDocument';

type Params = { document_loading: DocumentLoadingParams | undefined };

/** A stored document opens for whoever is signed in: once they have left, what is still to come is nobody's, or never comes. */
function useLeaveWithOwner({ documentId }: DocumentLoadingParams) {
  const userId = useAppSelector(getCurrentUserId);
  const [ownerId] = useState(userId);
  const hasLeft = Boolean(documentId) && (!ownerId || userId !== ownerId);
  useEffect(() => {
    if (hasLeft) NavigationService.leave(RouteName.DOCUMENT_LOADING);
  }, [hasLeft]);
}

/** What is seen until the document opens. The opening itself leaves the screen, whatever its end. */
function Opening({ params }: { params: DocumentLoadingParams }) {
  useLeaveWithOwner(params);
  const [opening] = useState(() => new DocumentOpening(params));
  useSwallowBackKey();
  useEffect(() => {
    // The store holds one open document: a viewer left below would show this one, and go on with both.
    NavigationService.closeBelow(RouteName.VIEWER);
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
