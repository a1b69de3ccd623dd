import { useEffect, useMemo } from 'react';
import { RatingService } from '@/services/dialogs/ratingService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { setTriggerShowRequestPermissionNoti } from '@/state/app/appSlice';
import { RatingModalStatus } from '@/state/authentication/authenticationEnums';
import { getRatingMetaDataState } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { getRatingState } from '@/state/rating/ratingSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';

/** If the user postpones the prompt, the server decides when it is shown again. */
const isPast = (seconds?: number | string | null) => !!seconds && Date.now() >= Number(seconds) * 1000;

/** Shows the rating prompt on Home when it is due. Returns true if it is open or about to open. */
export function useHandleRatingPrompt() {
  const dispatch = useAppDispatch();
  const { shouldShowRatingPrompt: isArmed } = useAppSelector(getRatingState);
  const { status, nextModalAppearanceTime } = useAppSelector(getRatingMetaDataState) ?? {};
  const isInFront = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const isDue = useMemo(
    () => isArmed && (status === RatingModalStatus.OPEN || isPast(nextModalAppearanceTime)),
    [isArmed, status, nextModalAppearanceTime],
  );
  // The server hasn't confirmed yet that the prompt can be shown for the first time.
  const isExpected = isArmed && status === RatingModalStatus.NEVER_INTERACT;

  useEffect(() => {
    if (!isInFront || !isDue) return;
    dispatch(setTriggerShowRequestPermissionNoti(false));
    RatingService.openRatingPrompt();
  }, [isInFront, isDue, dispatch]);

  return isInFront && (isDue || isExpected);
}
