import dayjs from 'dayjs';
import { isProduction } from '@/platform/configuration';
import { notificationPermission } from '@/platform/notificationPermission';
import { isIOS } from '@/platform/platformInfo';
import { setLatestNotificationPermission, setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { dispatch, getState } from './storeAccess';

const WAIT = isProduction ? ({ unit: 'day', length: 14 } as const) : ({ unit: 'second', length: 30 } as const);

export const checkNotificationsPermission = () => notificationPermission.check();
export const requestNotificationsPermission = () => notificationPermission.request();

/** Whether a prompt may ask for notifications now: prompts keep a distance from each other. */
export async function checkRequestPermissionNotification() {
  const { latestNotificationPermission, maybeLaterRequestPermissionNoti, lastTimeRequestNoti } = getState().app;
  const isWaitOver = dayjs().diff(lastTimeRequestNoti, WAIT.unit) >= WAIT.length;
  const status = await checkNotificationsPermission();
  if (status === 'granted') {
    // Push messages are subscribed to once this is stored.
    if (latestNotificationPermission !== 'granted') dispatch(setLatestNotificationPermission('granted'));
    return { showRequest: false, status };
  }
  return { showRequest: !maybeLaterRequestPermissionNoti || isWaitOver, status };
}

/** "Maybe later". */
export const requestPermissionNotiLater = () => {
  dispatch(setMaybeLaterRequestPermissionNoti());
};

async function openSettings() {
  await notificationPermission.openSettings();
  return 'openSetting' as const;
}

/** "Yes, notify me": the system is asked only where it would still show its question. */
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
