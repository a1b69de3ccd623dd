import dayjs from 'dayjs';
import { isProduction } from '@/platform/configuration';
import { notificationPermission } from '@/platform/notificationPermission';
import { setLatestNotificationPermission } from '@/state/app/appSlice';
import { dispatch, getState } from './storeAccess';

const PAUSE_AFTER_LATER = isProduction ? 14 * 24 * 60 * 60 * 1000 : 30 * 1000;

export const checkNotificationsPermission = () => notificationPermission.check();

/** Whether the user should be asked to allow notifications: not again too soon after "Maybe later". */
export async function checkRequestPermissionNotification() {
  const status = await checkNotificationsPermission();
  const { latestNotificationPermission, maybeLaterRequestPermissionNoti, lastTimeRequestNoti } = getState().app;
  if (status === 'granted') {
    if (latestNotificationPermission !== 'granted') dispatch(setLatestNotificationPermission('granted'));
    return { showRequest: false, status };
  }
  const isPaused = maybeLaterRequestPermissionNoti && dayjs().diff(lastTimeRequestNoti) < PAUSE_AFTER_LATER;
  return { showRequest: !isPaused, status };
}
