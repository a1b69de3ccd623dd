/*
 * Shows a progress indicator while a `DocumentOpening` does the work. The component creates one
 * opening per mount, runs it in an effect and stops it on unmount. The opening itself navigates
 * away, so nothing here waits for its result.
 */
import type { RouteProp } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useObservable } from '@/platform/basics/observableValue';
import { cancelWaiting } from '@/services/requests/loading';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useGoBack, useScreenKey } from '@/state/navigation/useScreenKey';
import { useAppSelector } from '@/state/storeHooks';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { OverlayBackButton } from '@/ui/components/OverlayBackButton';
import { Colors } from '@/ui/theme/colors';
import { useBackKey } from '@/ui/useBackKey';
import type { DocumentLoadingParams } from '../session/openingParams';
import { DocumentOpening } from './openDocument';

type Params = { document_loading: DocumentLoadingParams | undefined };

/** Leaves the screen if the user signs out while a stored document is loading. */
function useLeaveWithOwner({ documentId }: DocumentLoadingParams) {
  const goBack = useGoBack();
  const userId = useAppSelector(getCurrentUserId);
  // Keeps the user id of the first render; later ids are compared with it.
  const [ownerId] = useState(userId);
  // Shared files have no `documentId` and are never left this way. For a stored one opened by
  // `u1`, both signing out and switching to `u2` count, and so does having no user at mount.
  const hasLeft = Boolean(documentId) && (!ownerId || userId !== ownerId);
  useEffect(() => {
    if (hasLeft) goBack();
  }, [hasLeft, goBack]);
}

/** Loading screen. `DocumentOpening` leaves it on success and on failure. The user can only leave a download. */
function Opening({ params }: { params: DocumentLoadingParams }) {
  useLeaveWithOwner(params);
  const screen = useScreenKey();
  // The initializer runs once per mount. A new opening on each render would restart the effect and
  // load the document again under another viewer id.
  const [opening] = useState(() => new DocumentOpening(params, screen));
  // While this is empty, the back button is hidden and the back key handler cancels nothing.
  const cancel = useObservable(cancelWaiting);
  useBackKey(() => cancel?.());
  useEffect(() => {
    void opening.run();
    // Also runs after a successful opening, when `stop()` leaves the document and its file to the
    // viewer.
    return () => opening.stop();
  }, [opening]);

  return (
    <View style={styles.page}>
      <View accessibilityRole="progressbar" accessibilityLabel="Loading">
        <TavixLoadingIcon style={styles.icon} />
      </View>
      {cancel && <OverlayBackButton onPress={cancel} />}
    </View>
  );
}

/** The key restarts the opening if a link requests another document. */
export const DocumentLoading = ({ route: { params = {} } }: { route: RouteProp<Params> }) => (
  <Opening key={params.documentId ?? params.urlLocal} params={params} />
);

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.WHITE },
  icon: { width: 48, height: 48 },
});
