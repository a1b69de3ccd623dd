import { put } from 'redux-saga/effects';
import { told } from '@/services/requests/workers';
import { getMeApi } from '@/session/authenticationApi';
import { RatingModalStatus } from '@/state/authentication/authenticationEnums';
import { updateMobileFeedbackMetaData } from '@/state/authentication/authenticationSlice';
import { latestInSession } from '@/state/authentication/latestInSession';
import { saveHubspotProperties } from '@/state/profile/feedbackTriggers';
import { feedback, renewRatingStatus, updateMobileFeedback } from '@/state/rating/ratingSlice';
import { type Steps, typedCall } from '@/state/typedEffects';
import { updateMobileFeedbackApi } from './ratingApi';

/** Whoever has answered on another device, or put the question off there, isn't asked here. */
function* renewRatingStatusSaga(): Steps<string | undefined> {
  const { getMe } = yield* typedCall(getMeApi, {});
  const newest = getMe.user.metadata?.rating?.mobileFeedbackModalStatus;
  if (newest) yield put(updateMobileFeedbackMetaData(newest));
  return newest?.status;
}

function* updateMobileFeedbackSaga({ payload }: ReturnType<typeof updateMobileFeedback>) {
  if (payload.status === RatingModalStatus.OPEN) {
    const status = yield* renewRatingStatusSaga();
    if (status && status !== RatingModalStatus.NEVER_INTERACT) return;
  }
  const { data } = yield* typedCall(updateMobileFeedbackApi, payload);
  const status = data?.updateMobileFeedbackModalStatus?.mobileFeedbackModalStatus;
  if (status) yield put(updateMobileFeedbackMetaData(status));
}

function* feedbackSaga({ payload: { key, value, ...answer } }: ReturnType<typeof feedback>) {
  yield put(updateMobileFeedback(answer));
  if (key && value) yield put(saveHubspotProperties({ key, value }));
}

export function* ratingSagas() {
  yield latestInSession(updateMobileFeedback, told(updateMobileFeedbackSaga, { displayAlert: false }));
  yield latestInSession(renewRatingStatus, told(renewRatingStatusSaga, { displayAlert: false }));
  yield latestInSession(feedback, feedbackSaga);
}
