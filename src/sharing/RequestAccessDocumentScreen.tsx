/*
 * Tells users that they can't open a document, shows the email they are signed in with, and offers
 * two ways on. They can request access, which dispatches a request for a fixed role and logs it,
 * or sign out to use another account. Signing out first stores the document's id in a shared
 * context. Meanwhile, `useAccessDecision` runs for the same document, and a loading overlay
 * follows the store's permission state.
 */
import type { RouteProp } from '@react-navigation/native';
import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { RoleOfDocument, roleText } from '@/state/document/documentEnums';
import { requestAccessDocument } from '@/state/documentPermission/documentPermissionSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { Loading } from '@/ui/components/Loading';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { StaticContext } from '@/ui/globalContext';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { useAccessDecision } from './useAccessDecision';

interface RequestAccessProps {
  route: RouteProp<{ request: { documentId: string; isRejected?: boolean } }>;
}

/** Shown instead of a document that the user can't access. */
export function RequestAccessDocument({ route }: RequestAccessProps) {
  // `isRejected` is optional and changes nothing but the title, so a rejected user can request
  // access again.
  const { documentId, isRejected } = route.params;
  // Called for its effects; nothing that it returns is used here.
  useAccessDecision(documentId);
  const dispatch = useAppDispatch();
  const { email } = useAppSelector(getCurrentUser);
  // This flag lives in the store and not in this component, so the overlay appears for whatever
  // sets `documentPermission.loading`, even if the request didn't start here.
  const isSending = useAppSelector((state) => state.documentPermission.loading);
  const { setDocumentIdWaitingCorrectAccess } = useContext(StaticContext);
  // The close button is positioned absolutely, so it has to add the inset itself: with an inset of
  // 47, it sits at 47 + 16 = 63.
  const { top } = useSafeAreaInsets();

  // Unlike the request dialog, this sends no message and doesn't wait for a result.
  const request = () => {
    // Kept in one constant so that the request and the tracking event name the same role.
    const documentRole = RoleOfDocument.SPECTATOR;
    dispatch(requestAccessDocument({ documentId, documentRole }));
    // Logged right after dispatching, so the event counts attempts and says nothing about their
    // outcome.
    void TrackingEvent.logEvent(TRACKING_EVENT.REQUEST_DOCUMENT_PERMISSION, {
      TavixFileId: documentId,
      Permission: roleText[documentRole] ?? '',
    });
  };
  const switchAccount = () => {
    // Must come before signing out, so that the id is already stored when the session starts to
    // end. Signing out first could take this screen away before the id is kept.
    setDocumentIdWaitingCorrectAccess(documentId);
    dispatch(signOutAllServices({ logOutOrySession: true }));
  };

  return (
    <View style={styles.page}>
      <ErrorContainer
        imgSrc={ImageAssets.DOCUMENT_BLOCKED}
        title={isRejected ? 'Your request was rejected' : 'You need permission to access this document'}
        detail={
          <Text gray>
            You have logged in with email{'\n'}
            <Text color={Colors.NEUTRAL}>{email}</Text>
            {'\n'}Want access? Please switch to the authorized account.
          </Text>
        }
        btnPrimaryLabel="Request access"
        onPrimaryPress={request}
        btnSecondaryLabel="Use another account"
        onSecondaryPress={switchAccount}
      />
      <ScaleTouchable
        accessibilityLabel="Close"
        onPress={() => NavigationService.navigate(RouteName.HOME)}
        style={[styles.close, { top: top + 16 }]}
      >
        <Icon name="basic-close" />
      </ScaleTouchable>
      {isSending && <Loading />}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  close: { position: 'absolute', right: 16 },
});
