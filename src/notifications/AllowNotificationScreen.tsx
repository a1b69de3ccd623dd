import type { RouteProp } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { notificationPermission } from '@/platform/notificationPermission';
import { isBrowser, isTablet } from '@/platform/platformFacts';
import { checkNotificationsPermission, requestNotificationsPermission } from '@/services/pushPermission';
import { TrackingEvent } from '@/services/trackingEvent';
import {
  ELEMENT_NAME_CLICK,
  ELEMENT_PURPOSE_CLICK,
  TAG_NAME_CLICK,
  TRACKING_EVENT,
} from '@/services/trackingVocabulary';
import { setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { setOrgSelect, updateUserHasJoinedOrg } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { setUsersSameDomain } from '@/state/organization/organizationSlice';
import type { OrgSelect } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

const trackClick = (elementValue: string, elementName: string, elementPurpose: string) =>
  void TrackingEvent.logEventClick({ elementName, elementPurpose, elementValue, tagName: TAG_NAME_CLICK.BUTTON });

/** Gives whether the question has been dealt with: the system's settings may be open above the screen instead. */
async function askForPermission(status?: string) {
  if (status === 'granted') return true;
  if (status !== 'denied') {
    await notificationPermission.openSettings();
    // A page can't open the browser's settings: nobody would ever come back from there.
    return isBrowser;
  }
  const answer = await requestNotificationsPermission();
  void TrackingEvent.logEvent(TRACKING_EVENT.USER_CLICKED_ALLOW, {
    isAllowClicked: String(answer === 'granted'),
    source: 'Allow notifications screen',
  });
  return true;
}

/** The onboarding's last question. Whatever is answered, it ends at home in the new Zurava. */
function useAllowNotification(orgSelect?: OrgSelect) {
  const dispatch = useAppDispatch();
  const appState = useAppStateChange();
  const status = useRef<string>(undefined);

  const leave = useCallback(() => {
    if (orgSelect) dispatch(setOrgSelect({ org: orgSelect }));
    dispatch(updateUserHasJoinedOrg(true));
    dispatch(setUsersSameDomain([]));
    NavigationService.reset(RouteName.HOME);
  }, [orgSelect, dispatch]);

  useEffect(() => {
    dispatch(setMaybeLaterRequestPermissionNoti());
  }, [dispatch]);

  useEffect(() => {
    if (appState !== AppStateStatus.active) return;
    void checkNotificationsPermission().then((found) => {
      status.current = found;
      if (found === 'granted') leave();
    });
  }, [appState, leave]);

  return {
    async allow(label: string) {
      trackClick(
        label,
        ELEMENT_NAME_CLICK.ALLOW_NOTIFICATIONS,
        ELEMENT_PURPOSE_CLICK.PROMPT_USERS_TO_ENABLE_NOTIFICATIONS_AFTER_ONBOARDING,
      );
      if (await askForPermission(status.current)) leave();
    },
    postpone(label: string) {
      trackClick(
        label,
        ELEMENT_NAME_CLICK.MAYBE_LATER,
        ELEMENT_PURPOSE_CLICK.DISMISS_NOTIFICATIONS_PROMPT_SCREEN_AFTER_THE_AUTHENTICATION_FLOW,
      );
      leave();
    },
  };
}

const alerts = ['newDocumentComments', 'newDocumentRequests', 'newZuravaUpdates'] as const;

interface Params {
  /** To be selected on leaving. */
  orgSelect?: OrgSelect;
}

export function AllowNotification({ route }: { route: RouteProp<{ allow_notification: Params | undefined }> }) {
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  const { allow, postpone } = useAllowNotification(route.params?.orgSelect);
  const [yes, later] = [t('allowNotificationScreen.btnYes'), t('allowNotificationScreen.btnLater')];

  return (
    <View style={styles.page}>
      <View style={styles.reasons}>
        <Image source={ImageAssets.REQUEST_NOTIFICATION_PERMISSION} resizeMode="contain" style={styles.picture} />
        <Text type="body1_semiBold" center accessibilityRole="header">
          {t('allowNotificationScreen.title')}
        </Text>
        <View style={styles.alerts}>
          <Text gray>{t('allowNotificationScreen.content')}</Text>
          {alerts.map((alert) => (
            <View key={alert} style={styles.alert}>
              <Icon name="basic-check-secondary-60" size={24} />
              <Text style={styles.alertText}>{t(`allowNotificationScreen.${alert}`)}</Text>
            </View>
          ))}
        </View>
      </View>
      <View style={styles.answers}>
        <Button
          label={yes}
          onPress={() => void allow(yes)}
          style={{ width: isTablet() ? (width * 2) / 3 : width - 48 }}
        />
        <Button
          type="transparent"
          label={later}
          textStyle={styles.later}
          onPress={() => postpone(later)}
          style={styles.second}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', backgroundColor: Colors.WHITE },
  reasons: { flex: 2, alignItems: 'center', justifyContent: 'flex-end' },
  picture: { width: 254, height: 200, marginBottom: 24 },
  alerts: { marginTop: 16, gap: 12 },
  alert: { flexDirection: 'row', alignItems: 'center' },
  alertText: { marginLeft: 8 },
  answers: {
    flex: 1,
    alignItems: 'center',
    justifyContent: isTablet() ? 'flex-start' : 'flex-end',
    paddingTop: 40,
    paddingBottom: 24,
  },
  later: { textDecorationLine: 'underline' },
  second: { width: 120, marginTop: 8 },
});
