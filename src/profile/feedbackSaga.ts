import { call, race, take } from 'redux-saga/effects';
import { ERROR_MESSAGE, ERROR_MESSAGE_UNKNOWN_ERROR } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { isConnectionFailure } from '@/services/errors/handleError';
import { RejectedError } from '@/services/requests/rejection';
import { runMutationWithRetry } from '@/services/requests/runMutation';
import { withAppLoading, withErrorMessage } from '@/services/requests/sagaDecorators';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { takeEveryInSession, takeLatestInSession } from '@/state/authentication/sessionEffects';
import * as triggers from '@/state/profile/feedbackTriggers';
import { typedCall } from '@/state/typedEffects';
import { createFileFormData } from './createFileFormData';
import { saveHubspotFeedbackApi, saveHubspotPropertiesApi, uploadFeedbackFileToServerApi } from './feedbackApi';

function trackFailure(event: string, error: unknown) {
  const { code, message } = extractError(error);
  void TrackingEvent.logEvent(event, { code, message });
}

/** Shows no error, because the user has already been thanked. */
function* saveHubspotSaga({ payload }: ReturnType<typeof triggers.saveHubspotProperties>) {
  try {
    yield* runMutationWithRetry(saveHubspotPropertiesApi, payload);
  } catch (error) {
    trackFailure(TRACKING_EVENT.SEND_RATING_PROMPT_ERROR, error);
  }
}

function* saveHubspotFeedbackSaga({ payload }: ReturnType<typeof triggers.saveHubspotFeedback>) {
  const { callBackSuccess, ...properties } = payload;
  try {
    yield* runMutationWithRetry(saveHubspotFeedbackApi, properties);
  } catch (error) {
    trackFailure(TRACKING_EVENT.SEND_HUBSPOT_FEED_BACK_ERROR, error);
    // Users can't look up whether their feedback has arrived.
    throw isConnectionFailure(error) ? new RejectedError() : error;
  }
  callBackSuccess();
}

function* uploadFeedbackFileToServerSaga({ payload }: ReturnType<typeof triggers.uploadFeedbackFileToServer>) {
  const { image, callBackSuccess, callBackFailure } = payload;
  try {
    const form = yield* typedCall(createFileFormData, image);
    const { answer } = yield race({
      answer: call(uploadFeedbackFileToServerApi, form),
      cancel: take(triggers.cancelUploadFeedbackFileToServer.type),
    });
    callBackSuccess(answer?.data);
  } catch (error) {
    const { code, message } = extractError(error);
    callBackFailure(ERROR_MESSAGE[code] || message || ERROR_MESSAGE_UNKNOWN_ERROR);
  }
}

export function* hubspotSagas() {
  yield takeLatestInSession(triggers.saveHubspotProperties, saveHubspotSaga);
  yield takeLatestInSession(triggers.saveHubspotFeedback, withAppLoading(withErrorMessage(saveHubspotFeedbackSaga)));
}

export function* feedbackSagas() {
  yield takeEveryInSession(triggers.uploadFeedbackFileToServer, uploadFeedbackFileToServerSaga);
}
