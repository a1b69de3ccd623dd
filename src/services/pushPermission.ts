import dayjs from 'dayjs';
import { notificationPermission } from '@/platform/arrivals/notificationPermission';
import { isIOS } from '@/platform/platformInfo';
import { isProduction } from '@/platform/settings/configuration';
import { setLatestNotificationPermission, setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { dispatch, getState } from './storeAccess';

const WAIT = isProduction ? ({ unit: 'day', length: 14 } as const) : ({ unit: 'second', length: 30 } as const);

export const checkNotificationsPermission = () => notificationPermission.check();
export const requestNotificationsPermission = () => notificationPermission.request();

/**
 * Checks whether the app can ask for notifications now. It waits for some time after "Maybe later", and after each
 * prompt that opened by itself.
 */
export async function checkRequestPermissionNotification() {
  const { latestNotificationPermission, maybeLaterRequestPermissionNoti, lastTimeRequestNoti } = getState().app;
  const isWaitOver = dayjs().diff(lastTimeRequestNoti, WAIT.unit) >= WAIT.length;
  const status = await checkNotificationsPermission();
  if (status === 'granted') {
    // Storing this subscribes the app to push messages.
    if (latestNotificationPermission !== 'granted') dispatch(setLatestNotificationPermission('granted'));
    return { showRequest: false, status };
  }
  return { showRequest: !maybeLaterRequestPermissionNoti || isWaitOver, status };
}

export const requestPermissionNotiLater = () => {
  dispatch(setMaybeLaterRequestPermissionNoti());
};

async function openSettings() {
  await notificationPermission.openSettings();
  return 'openSetting' as const;
}

/** Called after "Yes, notify me". Opens the settings if the system won't show its permission dialog again. */
export async function requestPermissionNotiNow() {
  const { latestNotificationPermission } = getState().app;
  const status = await checkNotificationsPermission();
  if (status === 'granted') return 'openPrompt';
  if (status !== 'denied') return openSettings();
  if (latestNotificationPermission === 'blocked' && !isIOS) return openSettings();
  const answer = await requestNotificationsPermission();
  if (answer === 'blocked') dispatch(setLatestNotificationPermission('blocked'));
  return answer;
}
