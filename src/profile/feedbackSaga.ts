import { call, race, take } from 'redux-saga/effects';
import { ERROR_MESSAGE, ERROR_MESSAGE_UNKNOWN_ERROR } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { insist } from '@/services/requests/ask';
import { covered, told } from '@/services/requests/workers';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { setLoadingApp } from '@/state/app/appSlice';
import { eachInSession, latestInSession } from '@/state/authentication/latestInSession';
import * as triggers from '@/state/profile/feedbackTriggers';
import { typedCall } from '@/state/typedEffects';
import { saveHubspotFeedbackApi, saveHubspotPropertiesApi, uploadFeedbackFileToServerApi } from './feedbackApi';
import { fileForm } from './fileForm';

function trackFailure(event: string, error: unknown) {
  const { code, message } = extractError(error);
  void TrackingEvent.logEvent(event, { code, message });
}

/** The person has been thanked by then and hears nothing of a failure. */
function* saveHubspotSaga({ payload }: ReturnType<typeof triggers.saveHubspotProperties>) {
  try {
    yield* insist(saveHubspotPropertiesApi, payload);
  } catch (error) {
    trackFailure(TRACKING_EVENT.SEND_RATING_PROMPT_ERROR, error);
  }
}

function* saveHubspotFeedbackSaga({ payload }: ReturnType<typeof triggers.saveHubspotFeedback>) {
  const { callBackSuccess, ...properties } = payload;
  try {
    yield* insist(saveHubspotFeedbackApi, properties);
  } catch (error) {
    trackFailure(TRACKING_EVENT.SEND_HUBSPOT_FEED_BACK_ERROR, error);
    throw error;
  }
  callBackSuccess();
}

function* uploadFeedbackFileToServerSaga({ payload }: ReturnType<typeof triggers.uploadFeedbackFileToServer>) {
  const { image, callBackSuccess, callBackFailure } = payload;
  try {
    const form = yield* typedCall(fileForm, image);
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
  yield latestInSession(triggers.saveHubspotProperties, saveHubspotSaga);
  yield latestInSession(triggers.saveHubspotFeedback, covered(setLoadingApp, told(saveHubspotFeedbackSaga)));
}

export function* feedbackSagas() {
  yield eachInSession(triggers.uploadFeedbackFileToServer, uploadFeedbackFileToServerSaga);
}
