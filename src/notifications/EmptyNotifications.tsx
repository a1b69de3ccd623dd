/*
 * Chooses what stands in for an empty notification list. The order of the checks matters: first
 * whether the tab has loaded at all, then whether a request is running, and only after loading
 * which tab it is. The General tab greets the user with a card that is dated like a notification,
 * and other tabs get a short notice.
 */
import { Image, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { getLoadingNotificationsState } from '@/state/notification/notificationSelectors';
import { prefixOf } from '@/state/notification/notificationSlice';
import { useAppSelector } from '@/state/storeHooks';
import { FailedList } from '@/ui/components/FailedList';
import { ListNotice } from '@/ui/components/ListNotice';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { formatMoment } from './formatMoment';
import { headingOf } from './headings';

/**
 * The blank lines separate the paragraphs inside a single `Text`, so no further layout is needed.
 */
const WELCOME = [
  'Welcome to Tavix!',
  'In this notification panel, you can keep up-to-date with your latest collaboration activities and product updates.',
  'Feel free to contact us if you have any questions or suggestions',
  'It’s great to have you on board! 😀',
].join('\n\n');

function WelcomeCard() {
  // The heading and the time both derive from this date, so without it the card starts with the
  // message.
  const { createdAt } = useAppSelector(getCurrentUser);
  return (
    <View style={styles.card}>
      {!!createdAt && (
        <>
          <Text type="body2_semiBold" accessibilityRole="header">
            {headingOf(createdAt)}
          </Text>
          <Text type="caption" color={Colors.NEUTRAL_50} style={styles.moment}>
            {formatMoment(createdAt)}
          </Text>
        </>
      )}
      <View style={styles.line}>
        <View style={styles.frame}>
          <Image source={ImageAssets.TAVIX_SYMBOL} resizeMode="contain" style={styles.symbol} />
        </View>
        <Text color={Colors.NEUTRAL_50} style={styles.text}>
          {WELCOME}
        </Text>
      </View>
    </View>
  );
}

interface Props {
  tab: NotificationTabFilterTypes;
  onRetry: () => void;
}

/** Until the first page has loaded, an empty list doesn't mean that there are no notifications. */
export function EmptyNotifications({ tab, onRetry }: Props) {
  const isLoading = useAppSelector(getLoadingNotificationsState);
  // The flag's name is composed from the tab's prefix: a prefix `abc` reads `abcHasFirstLoaded`. A
  // flag missing from the state would count as not loaded.
  const hasLoaded = useAppSelector((state) => state.notification[`${prefixOf(tab)}HasFirstLoaded`]);
  // Neither loaded nor loading is treated as a failure, and the user can retry. While a request
  // runs nothing is drawn, so no message flashes up before the result.
  if (!hasLoaded) return isLoading ? null : <FailedList onRetry={onRetry} />;
  if (tab === NotificationTabFilterTypes.General) return <WelcomeCard />;
  // The tab's value becomes part of the sentence: `Abc` would read `No abc yet`. It must therefore
  // be a word fit for display.
  return <ListNotice image={ImageAssets.EMPTY_NOTIFICATION} text={`No ${tab.toLowerCase()} yet`} />;
}

const styles = StyleSheet.create({
  card: { paddingHorizontal: 24, paddingTop: 16 },
  moment: { marginTop: 12 },
  line: { flexDirection: 'row', marginTop: 8 },
  frame: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
  },
  symbol: { width: 24, height: 24 },
  text: { flex: 1, marginLeft: 12 },
});
