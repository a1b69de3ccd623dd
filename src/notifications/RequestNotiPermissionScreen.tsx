import { useEffect } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import {
  checkRequestPermissionNotification,
  requestPermissionNotiLater,
  requestPermissionNotiNow,
} from '@/services/pushPermission';
import { delay } from '@/services/requestHelpers';
import { TrackingEvent } from '@/services/trackingEvent';
import {
  ELEMENT_NAME_CLICK,
  ELEMENT_PURPOSE_CLICK,
  TAG_NAME_CLICK,
  TRACKING_EVENT,
} from '@/services/trackingVocabulary';
import { setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { ContainerComponent } from '@/ui/components/ContainerComponent';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

const YES = 'Yes, notify me';
const LATER = 'Maybe later';
/** Long enough for the system's own page to cover this one first. */
const LEAVING_DELAY = 500;

const leave = () => NavigationService.navigate(RouteName.HOME);

const trackClick = (elementValue: string, elementName: string, elementPurpose: string) =>
  void TrackingEvent.logEventClick({ elementName, elementPurpose, elementValue, tagName: TAG_NAME_CLICK.BUTTON });

async function allow() {
  trackClick(
    YES,
    ELEMENT_NAME_CLICK.ALLOW_NOTIFICATIONS,
    ELEMENT_PURPOSE_CLICK.ENABLE_NOTIFICATIONS_AFTER_REQUESTING_DOCUMENT_ACCESS,
  );
  const answer = await requestPermissionNotiNow();
  void TrackingEvent.logEvent(TRACKING_EVENT.USER_CLICKED_ALLOW, {
    isAllowClicked: String(answer === 'granted'),
    source: 'Request sent! screen',
  });
  if (answer !== 'openSetting' && answer !== 'blocked') return;
  await delay(LEAVING_DELAY);
  leave();
}

function postpone() {
  trackClick(
    LATER,
    ELEMENT_NAME_CLICK.MAYBE_LATER,
    ELEMENT_PURPOSE_CLICK.DISMISS_NOTIFICATIONS_PROMPT_PAGE_AFTER_REQUESTING_DOCUMENT_ACCESS,
  );
  requestPermissionNotiLater();
  leave();
}

/** Tells that a request for access is sent, and offers to tell when it is answered. */
export function RequestNotiPermission() {
  const dispatch = useAppDispatch();
  const appState = useAppStateChange();

  useEffect(() => {
    dispatch(setMaybeLaterRequestPermissionNoti());
  }, [dispatch]);
  useEffect(() => {
    if (appState !== AppStateStatus.active) return;
    void checkRequestPermissionNotification().then(({ status }) => status === 'granted' && leave());
  }, [appState]);

  return (
    <View style={styles.page}>
      <ContainerComponent disableShadow>
        <Image source={ImageAssets.SENT} resizeMode="contain" style={styles.picture} />
        <Text type="body1_semiBold" center accessibilityRole="header">
          Request sent!
        </Text>
        <Text gray center style={styles.text}>
          Your request has been sent to the document owner. Allow notifications so we can notify you when your request
          is approved.
        </Text>
        <Button label={YES} onPress={() => void allow()} />
        <Button type="transparent" label={LATER} textStyle={styles.later} onPress={postpone} style={styles.second} />
      </ContainerComponent>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', padding: 24, backgroundColor: Colors.WHITE },
  picture: { alignSelf: 'center', height: 160, aspectRatio: 1, marginBottom: 24 },
  text: { marginTop: 8, marginBottom: 32 },
  later: { textDecorationLine: 'underline' },
  second: { marginTop: 8 },
});
