import { put } from 'redux-saga/effects';
import { withErrorMessage } from '@/services/requests/sagaDecorators';
import { getMeApi } from '@/session/authenticationApi';
import { RatingModalStatus } from '@/state/authentication/authenticationEnums';
import { updateMobileFeedbackMetaData } from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { saveHubspotProperties } from '@/state/profile/feedbackTriggers';
import { feedback, renewRatingStatus, updateMobileFeedback } from '@/state/rating/ratingSlice';
import { type SagaGenerator, typedCall } from '@/state/typedEffects';
import { updateMobileFeedbackApi } from './ratingApi';

/** Refetches the status, because the user may have answered or postponed the prompt on another device. */
function* renewRatingStatusSaga(): SagaGenerator<string | undefined> {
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
  yield takeLatestInSession(updateMobileFeedback, withErrorMessage(updateMobileFeedbackSaga, { displayAlert: false }));
  yield takeLatestInSession(renewRatingStatus, withErrorMessage(renewRatingStatusSaga, { displayAlert: false }));
  yield takeLatestInSession(feedback, feedbackSaga);
}
