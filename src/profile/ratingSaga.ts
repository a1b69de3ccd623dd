import { put } from 'redux-saga/effects';
import { told } from '@/services/requests/workers';
import { updateMobileFeedbackMetaData } from '@/state/authentication/authenticationSlice';
import { latestInSession } from '@/state/authentication/latestInSession';
import { saveHubspotProperties } from '@/state/profile/feedbackTriggers';
import { feedback, updateMobileFeedback } from '@/state/rating/ratingSlice';
import { typedCall } from '@/state/typedEffects';
import { updateMobileFeedbackApi } from './ratingApi';

function* updateMobileFeedbackSaga({ payload }: ReturnType<typeof updateMobileFeedback>) {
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
  yield latestInSession(feedback, feedbackSaga);
}
