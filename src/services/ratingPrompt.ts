/*
 * Chooses from the user's rating status and the prompt flag whether to announce a first rating,
 * renew an earlier one or do nothing.
 */
import { RatingModalStatus } from '@/state/authentication/authenticationEnums';
import {
  renewRatingStatus,
  type SourceRatingPrompt,
  setShouldShowRatingPrompt,
  setSource,
  updateMobileFeedback,
} from '@/state/rating/ratingSlice';
import { dispatch, getState } from './storeAccess';

/** Schedules the rating prompt. The first time, it also tells the service that a rating is due. */
export function scheduleRatingPrompt(source: SourceRatingPrompt, isOnlyWhenOpen = false) {
  const { authentication, rating } = getState();
  const status = authentication.currentUser.metadata?.rating?.mobileFeedbackModalStatus?.status;
  // Tested first, so neither `isOnlyWhenOpen` nor a prompt that is already due holds back the
  // first rating.
  if (status === RatingModalStatus.NEVER_INTERACT) {
    dispatch(setSource(source));
    dispatch(updateMobileFeedback({ isRateLater: false, status: RatingModalStatus.OPEN }));
  } else if (rating.shouldShowRatingPrompt || (isOnlyWhenOpen && status !== RatingModalStatus.OPEN)) {
    // With `isOnlyWhenOpen`, a user without any status ends here too, since undefined isn't
    // `OPEN`.
    return;
  } else {
    dispatch(renewRatingStatus());
  }
  dispatch(setShouldShowRatingPrompt(true));
}
