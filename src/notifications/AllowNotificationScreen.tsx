/*
 * Asks the user to enable push notifications and then continues to Home. The hook builds both
 * answers with `createPushPrompt` and hands it `leave`, which stores the outcome of onboarding and
 * navigates. `useWhenGranted` gets the same function, so a permission granted by other means also
 * moves on. The screen itself only shows the reasons and connects its buttons to `allow` and
 * `postpone`.
 */
import type { RouteProp } from '@react-navigation/native';
import { useCallback, useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isBrowser, isTablet } from '@/platform/platformInfo';
import { ELEMENT_PURPOSE_CLICK } from '@/services/tracking/trackingConstants';
import { setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { setOrgSelect, updateUserHasJoinedOrg } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { setUsersSameDomain } from '@/state/organization/organizationSlice';
import type { OrgSelect } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { usePictureHeight } from '@/ui/usePictureHeight';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { createPushPrompt } from './pushPrompt';
import { useWhenGranted } from './useWhenGranted';

/** Last step of onboarding. Every answer leads to Home, with the new Zurava selected. */
function useAllowNotification(orgSelect?: OrgSelect) {
  const dispatch = useAppDispatch();

  // Memoized because the prompt below is rebuilt whenever this function changes.
  const leave = useCallback(() => {
    // Without an `orgSelect` the current selection stays. The store is updated before the
    // navigation, so Home starts with the new values.
    if (orgSelect) dispatch(setOrgSelect({ org: orgSelect }));
    dispatch(updateUserHasJoinedOrg(true));
    dispatch(setUsersSameDomain([]));
    // Resets instead of navigating, so that onboarding doesn't stay behind Home in the history.
    NavigationService.reset(RouteName.HOME);
  }, [orgSelect, dispatch]);

  // Recorded when the screen appears and not on an answer, so it also counts if the user closes
  // the app without choosing.
  useEffect(() => {
    dispatch(setMaybeLaterRequestPermissionNoti());
  }, [dispatch]);
  useWhenGranted(leave);

  // `isDone` is false just for 'openSetting' outside a browser, where `useWhenGranted` can still
  // leave the screen later. Any other answer is done at once.
  return useMemo(
    () =>
      createPushPrompt({
        purposes: {
          yes: ELEMENT_PURPOSE_CLICK.PROMPT_USERS_TO_ENABLE_NOTIFICATIONS_AFTER_ONBOARDING,
          later: ELEMENT_PURPOSE_CLICK.DISMISS_NOTIFICATIONS_PROMPT_SCREEN_AFTER_THE_AUTHENTICATION_FLOW,
        },
        source: 'Allow notifications screen',
        leave,
        // If the system's settings open, wait for the user to return. Browsers can't open theirs, so continue.
        isDone: (answer) => answer !== 'openSetting' || isBrowser,
      }),
    [leave],
  );
}

/**
 * Last parts of the translation keys, in the order shown: the first one reads
 * `allowNotificationScreen.newDocumentComments`. A new entry needs a text under its key.
 */
const alerts = ['newDocumentComments', 'newDocumentRequests', 'newZuravaUpdates'] as const;

interface Params {
  /** Selected when the user leaves the screen. */
  orgSelect?: OrgSelect;
}

export function AllowNotification({ route }: { route: RouteProp<{ allow_notification: Params | undefined }> }) {
  const { t } = useTranslation();
  const { width } = useWindowDimensions();
  const height = usePictureHeight(200);
  const { allow, postpone } = useAllowNotification(route.params?.orgSelect);
  // Going back would bypass `leave` and the store updates in it, so the key has no effect here.
  useSwallowBackKey();

  // On a tablet the first button takes two thirds of the window, so 900 gives 600. Otherwise it
  // takes the window less the page's padding of 24 on either side, so 390 gives 342.
  return (
    <ScrollPage style={styles.page}>
      <View style={styles.reasons}>
        <Image
          source={ImageAssets.REQUEST_NOTIFICATION_PERMISSION}
          resizeMode="contain"
          style={[styles.image, { height }]}
        />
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
          label={t('allowNotificationScreen.btnYes')}
          onPress={allow}
          style={{ width: isTablet() ? (width * 2) / 3 : width - 48 }}
        />
        <Button
          type="transparent"
          label={t('allowNotificationScreen.btnLater')}
          textStyle={styles.later}
          onPress={postpone}
          style={styles.second}
        />
      </View>
    </ScrollPage>
  );
}

/**
 * Spare height is shared 2 to 1 between the reasons and the answers. `isTablet()` is evaluated
 * once here, when the module loads, unlike the button width, which follows each render.
 */
const styles = StyleSheet.create({
  page: { alignItems: 'center', paddingHorizontal: 24 },
  reasons: { flexGrow: 2, alignItems: 'center', justifyContent: 'flex-end' },
  image: { width: 254, maxWidth: '100%', marginBottom: 24 },
  alerts: { marginTop: 16, gap: 12 },
  alert: { flexDirection: 'row', alignItems: 'center' },
  alertText: { marginLeft: 8 },
  answers: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: isTablet() ? 'flex-start' : 'flex-end',
    paddingTop: 40,
    paddingBottom: 24,
  },
  later: { textDecorationLine: 'underline' },
  second: { width: 120, marginTop: 8 },
});
