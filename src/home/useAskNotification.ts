/*
 * Logs the current notification permission once per mount, and separately shows the sheet that
 * asks for it when the conditions in the store are met. The permission is checked again before the
 * sheet is shown, so the store alone doesn't decide.
 */
import { useEffect } from 'react';
import { BottomSheetAskNotificationService } from '@/services/dialogs/bottomSheetAskNotificationService';
import { checkRequestPermissionNotification } from '@/services/pushPermission';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentScreenState, getTriggerShowRequestPermissionNoti } from '@/state/app/appSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

/**
 * The status is sent as the text "true" or "false"; anything but "granted" counts as false.
 */
async function trackPermission() {
  const { status } = await checkRequestPermissionNotification();
  await TrackingEvent.logEvent(TRACKING_EVENT.USER_ALLOWED_PUSH_NOTI, { isPNAllowed: String(status === 'granted') });
}

/** Asks for the notification permission after the user has written to others, unless the rating prompt is due. */
export function useAskNotification(hasRatingPrompt: boolean) {
  const hasWritten = useAppSelector(getTriggerShowRequestPermissionNoti);
  const isInFront = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const isWanted = hasWritten && isInFront && !hasRatingPrompt;

  useEffect(() => {
    // A failed check or log is ignored, because tracking must not disturb the page.
    trackPermission().catch(() => {});
  }, []);

  useEffect(() => {
    if (!isWanted) return;
    // Belongs to this run of the effect. The check is asynchronous, so the user may have left
    // Home, or the rating prompt may have become due, before it ends. The cleanup then sets the
    // flag and the sheet stays closed.
    let isLeft = false;
    checkRequestPermissionNotification().then(
      ({ showRequest }) => showRequest && !isLeft && BottomSheetAskNotificationService.show(),
      () => {},
    );
    return () => {
      isLeft = true;
    };
  }, [isWanted]);
}
