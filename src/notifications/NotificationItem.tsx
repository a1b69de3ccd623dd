/*
 * Renders one entry of the notification list: an optional heading, the time, the avatar and the
 * sentence, plus the actions that suit the tab. On the General tab an unread entry is tinted and
 * gets a mark-as-read button; on the other tabs Reject and Accept appear instead. The handlers
 * come from useNotificationItem, which is also given handleConfirmReject.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { NotificationTabFilterTypes, NotificationType } from '@/state/notification/notificationEnums';
import type { NotificationData } from '@/state/records';
import { Avatar } from '@/ui/components/Avatar';
import { Button } from '@/ui/components/Button';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { formatMoment } from './formatMoment';
import { NotificationContentItem } from './NotificationContentItem';
import { useNotificationItem } from './useNotificationItem';

interface Props {
  data: NotificationData;
  /** Shown above the first notification of today, and above the first older one. */
  heading?: string;
  tabValue: NotificationTabFilterTypes;
  /**
   * Must stay the same function between renders, or memo can't skip any.
   */
  handleConfirmReject: (data: NotificationData) => void;
}

/**
 * Extends the touch area of the mark-as-read icon by 20 on each side.
 */
const HIT_SLOP = { top: 20, bottom: 20, left: 20, right: 20 };

/**
 * The actor's picture wins. The || operator also passes over an empty id; then organization
 * notifications fall back to the picture of the entity, and others yield undefined.
 */
function imageOf({ actor, entity, notificationType }: NotificationData) {
  const isOrganization = notificationType === NotificationType.Organization;
  return actor?.avatarRemoteId || (isOrganization ? entity?.entityData?.avatarRemoteId : undefined);
}

export const NotificationItem = memo(function NotificationItem({
  data,
  heading,
  tabValue,
  handleConfirmReject,
}: Props) {
  const { open, markRead, accept, reject } = useNotificationItem(data, tabValue, handleConfirmReject);
  const isGeneral = tabValue === NotificationTabFilterTypes.General;
  // A missing is_read counts as unread.
  const isUnread = isGeneral && !data.is_read;
  // Empty when the notification has no date. The !! below then leaves the line out instead of
  // putting a bare string into a View, which React Native doesn't accept.
  const moment = formatMoment(data.createdAt);
  return (
    <View>
      {heading && (
        <Text type="body2_semiBold" accessibilityRole="header" style={styles.heading}>
          {heading}
        </Text>
      )}
      <View style={[styles.entry, isUnread && styles.unread]}>
        <ScaleTouchable scale={1} onPress={open} style={styles.main}>
          {!!moment && (
            <Text type="caption" color={Colors.NEUTRAL_50} style={styles.moment}>
              {moment}
            </Text>
          )}
          <View style={styles.content}>
            <Avatar source={imageOf(data)} authorName={data.actor?.name} />
            <View style={styles.text}>
              <NotificationContentItem data={data} />
            </View>
          </View>
        </ScaleTouchable>
        {isUnread && (
          <ScaleTouchable
            onPress={markRead}
            hitSlop={HIT_SLOP}
            accessibilityLabel="Mark as read"
            style={styles.markRead}
          >
            <Icon name="basic-double-check" color={Colors.NEUTRAL_50} />
          </ScaleTouchable>
        )}
        {!isGeneral && (
          <View style={styles.buttons}>
            <Button type="secondary" label="Reject" onPress={reject} style={styles.button} />
            <Button label="Accept" onPress={accept} style={styles.button} />
          </View>
        )}
      </View>
    </View>
  );
});

/**
 * markRead lies absolutely in the top right corner, over the line with the time, so moment keeps a
 * right margin of 40 free for it.
 */
const styles = StyleSheet.create({
  heading: { paddingHorizontal: 24, paddingTop: 16, paddingBottom: 8 },
  entry: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_10 },
  main: { paddingHorizontal: 24, paddingVertical: 12 },
  unread: { backgroundColor: Colors.SECONDARY_10 },
  moment: { marginRight: 40 },
  markRead: { position: 'absolute', top: 12, right: 24 },
  content: { flexDirection: 'row', alignItems: 'center', marginTop: 8 },
  text: { flex: 1, marginLeft: 12 },
  buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 24, paddingBottom: 12 },
  button: { flex: 1 },
});
