/*
 * Confirms that the user wants to decline an invitation, and sends the refusal. A parent opens the
 * dialog through the ref with a notification, which is kept in `data` and also decides whether the
 * dialog is visible. `finish` takes the invitation and the Zurava from it, dispatches the
 * rejection, logs the event and closes. The dialog also closes by itself when its notification
 * leaves the list of invitations.
 */
import { type Ref, useImperativeHandle, useState } from 'react';
import { Image, StyleSheet } from 'react-native';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { RejectInvitedJoinOrgTypes } from '@/state/notification/notificationEnums';
import { getInvitesNotificationsState } from '@/state/notification/notificationSelectors';
import { rejectInviteOrg } from '@/state/notification/notificationSlice';
import type { NotificationData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { CheckBox } from '@/ui/components/CheckBox';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

export interface RejectInvitationHandle {
  open(data: NotificationData): void;
  close(): void;
}

/**
 * Drawn as check boxes, but they act as one choice: a row is checked if its value equals
 * `isForever`, and pressing it sets that value. So exactly one is checked at a time.
 */
const choices = [
  { isForever: false, label: 'Reject' },
  { isForever: true, label: 'Reject, I don’t want to receive future invites from this Zurava' },
];

/** Returns the ID of the notification's invitation, or an empty string if there is none for this email. */
export function getNotificationInvitationId({ target }: NotificationData, userEmail?: string) {
  // The empty object lets a notification without target data reach the empty result instead of
  // throwing.
  const { invitationId, invitationList } = target?.targetData ?? {};
  // A direct ID wins over the list. Otherwise the first entry with exactly this email counts: if
  // only the second of three matches, its `_id` is returned.
  return invitationId || invitationList?.find(({ email }) => email === userEmail)?._id || '';
}

/** Lets the user decline an invitation to a Zurava, once or forever. */
export function ModalRejectInvitedOrg({ ref }: { ref: Ref<RejectInvitationHandle> }) {
  const dispatch = useAppDispatch();
  const { _id: userId = '', email } = useAppSelector(getCurrentUser);
  const [data, setData] = useState<NotificationData>();
  const [isForever, setIsForever] = useState(false);
  const invitations = useAppSelector(getInvitesNotificationsState);
  // Also called during render below. React then renders again at once, and since `data` is
  // undefined by that time, the condition is false and the calls end.
  const close = () => setData(undefined);
  // The invitation was withdrawn, or answered on another device.
  if (data && !invitations.some(({ _id }) => _id === data._id)) close();
  // `open` is the state setter itself, so opening with another notification replaces the current
  // one.
  useImperativeHandle(ref, () => ({ open: setData, close }));

  const finish = () => {
    if (!data) return;
    const orgId = data.entity?.entityData?.orgId ?? '';
    const invitationId = getNotificationInvitationId(data, email);
    // The choice is turned into the type the server request carries, and `finish` reads it only
    // now, so the user can switch until pressing Done.
    const rejectType = isForever ? RejectInvitedJoinOrgTypes.forever : RejectInvitedJoinOrgTypes.normal;
    // Without an invitation for this email no rejection is sent, yet the event is logged and the
    // dialog closes all the same.
    if (invitationId) dispatch(rejectInviteOrg({ invitationId, notificationId: data._id, orgId, rejectType }));
    void TrackingEvent.logEvent(TRACKING_EVENT.USER_REJECT_ORGANIZATION_ACCESS, {
      organizationUserInvitationId: userId,
      targetOrganizationId: orgId,
      rejectForever: String(isForever),
    });
    close();
  };

  // The Back key does the same as Cancel and sends nothing. Only Done runs `finish`.
  return (
    <Modal isVisible={!!data} onBackButtonPress={close} accessibilityLabel="You are declining this invitation">
      <ContainerModal>
        <Image source={ImageAssets.TOAST_INFO} style={styles.image} />
        <Text type="body1" bold center accessibilityRole="header">
          You are declining this invitation
        </Text>
        <Text center gray style={styles.text}>
          This action cannot be undone
        </Text>
        {choices.map((choice) => (
          <CheckBox
            key={choice.label}
            label={choice.label}
            value={isForever === choice.isForever}
            onChange={() => setIsForever(choice.isForever)}
            style={styles.choice}
          />
        ))}
        <Button label="Done" onPress={finish} style={styles.done} />
        <Button type="secondary" label="Cancel" onPress={close} style={styles.cancel} />
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  image: { width: 56, height: 56, alignSelf: 'center', marginBottom: 16 },
  text: { marginTop: 8, marginBottom: 8 },
  choice: {
    marginTop: 8,
    minHeight: 56,
    paddingVertical: 8,
    paddingRight: 12,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
    borderRadius: 8,
  },
  done: { marginTop: 24 },
  cancel: { marginTop: 12 },
});
