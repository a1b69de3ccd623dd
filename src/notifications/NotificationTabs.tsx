/*
 * Draws the tab bar of the notification list with the number of unread entries in each tab. The
 * caller owns the selected tab and learns of changes through onChange; the counters come from the
 * notification status in the store, looked up by the prefix of the tab. TabTitle reads that status
 * for the visible label, NotificationTabs for the accessibility labels.
 */
import { StyleSheet, View } from 'react-native';
import { getNotificationStatusState } from '@/state/authentication/authenticationSelectors';
import { NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { prefixOf } from '@/state/notification/notificationSlice';
import { useAppSelector } from '@/state/storeHooks';
import { RedDot } from '@/ui/components/RedDot';
import { TabBar, type TabContentProps } from '@/ui/components/TabBar';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

const DOC_TYPES = [
  { label: 'General', value: NotificationTabFilterTypes.General },
  { label: 'Invites', value: NotificationTabFilterTypes.Invites },
  { label: 'Requests', value: NotificationTabFilterTypes.Request },
];

/**
 * Larger counts are abbreviated: 9 is shown as 9, but 10 as 9+.
 */
const MAX_SHOWN_COUNT = 9;

function TabTitle({ label, value, textStyle }: TabContentProps<NotificationTabFilterTypes>) {
  // Without a status, or without an entry for this tab, the count is 0 and the pill is left out.
  // The red dot sits inside the pill, so it too needs a count above 0.
  const { unreadCount = 0, hasNewNoti } = useAppSelector(getNotificationStatusState)?.[prefixOf(value)] ?? {};
  return (
    <View style={styles.title}>
      <Text type="caption" style={textStyle}>
        {label}
      </Text>
      {unreadCount > 0 && (
        <View style={styles.pill}>
          <Text type="small" color={Colors.WHITE}>
            {unreadCount > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : unreadCount}
          </Text>
          {hasNewNoti && <RedDot containerStyle={styles.dot} />}
        </View>
      )}
    </View>
  );
}

interface Props {
  selected: NotificationTabFilterTypes;
  onChange: (tab: NotificationTabFilterTypes) => void;
}

export function NotificationTabs({ selected, onChange }: Props) {
  const status = useAppSelector(getNotificationStatusState);
  // Screen readers get the exact count: with 12 unread the label is "General, 12 unread", although
  // the pill shows 9+.
  const data = DOC_TYPES.map(({ label, value }) => {
    const { unreadCount = 0 } = status?.[prefixOf(value)] ?? {};
    return { label, value, accessibilityLabel: unreadCount > 0 ? `${label}, ${unreadCount} unread` : label };
  });
  return (
    <TabBar
      data={data}
      selectedValue={selected}
      onChange={onChange}
      center
      containerStyle={styles.tabs}
      customContentText={(props) => <TabTitle {...props} />}
    />
  );
}

/**
 * In pill, minWidth equals the height and the radius is half of it, so a single digit sits in a
 * circle.
 */
const styles = StyleSheet.create({
  tabs: { paddingHorizontal: 24, borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
  title: { flexDirection: 'row', alignItems: 'center' },
  pill: {
    minWidth: 20,
    height: 20,
    marginLeft: 6,
    paddingHorizontal: 5,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.SECONDARY_70,
  },
  dot: { top: -2, right: -2 },
});
