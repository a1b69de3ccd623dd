import { useEffect, useMemo } from 'react';
import { RatingService } from '@/services/dialogs/ratingService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { setTriggerShowRequestPermissionNoti } from '@/state/app/appSlice';
import { RatingModalStatus } from '@/state/authentication/authenticationEnums';
import { getRatingMetaDataState } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { getRatingState } from '@/state/rating/ratingSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';

/** Put off, the question returns when the service says so. */
const isPast = (seconds?: number | string | null) => !!seconds && Date.now() >= Number(seconds) * 1000;

/** Asks for a rating on Home, once it is due. Tells whether the question is open there or about to be. */
export function useHandleRatingPrompt() {
  const dispatch = useAppDispatch();
  const { shouldShowRatingPrompt: isArmed } = useAppSelector(getRatingState);
  const { status, nextModalAppearanceTime } = useAppSelector(getRatingMetaDataState) ?? {};
  const isInFront = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const isDue = useMemo(
    () => isArmed && (status === RatingModalStatus.OPEN || isPast(nextModalAppearanceTime)),
    [isArmed, status, nextModalAppearanceTime],
  );
  // The service hasn't confirmed the first arming yet.
  const isExpected = isArmed && status === RatingModalStatus.NEVER_INTERACT;

  useEffect(() => {
    if (!isInFront || !isDue) return;
    dispatch(setTriggerShowRequestPermissionNoti(false));
    RatingService.openRatingPrompt();
  }, [isInFront, isDue, dispatch]);

  return isInFront && (isDue || isExpected);
}
