import { createAction } from '@reduxjs/toolkit';

/** A property of the user's contact record in HubSpot. */
export interface HubspotPropertiesInput {
  key: string;
  value: string;
}

/** Property names as defined in HubSpot. */
export const HUBSPOT_PROPERTY = {
  TAVIX_MOBILE_POSITIVE_FEEDBACK: 'tavix_mobile_positive_feedback',
  TAVIX_MOBILE_NEGATIVE_FEEDBACK: 'tavix_mobile_negative_feedback',
  TAVIX_MOBILE_FEEDBACK_SCORE: 'tavix_mobile_satisfaction_form___rating',
  TAVIX_MOBILE_FEEDBACK_MSG: 'tavix_mobile_satisfaction_form___feedback_text',
  TAVIX_MOBILE_FEEDBACK_ATTACHMENTS: 'tavix_mobile_satisfaction_form___attachments',
  TAVIX_MOBILE_FEEDBACK_DATE: 'tavix_mobile_satisfaction_form___last_date',
} as const;

/** All properties of the feedback form, saved in one request. */
export interface FeedbackProperties {
  inputScore: HubspotPropertiesInput;
  inputMsg: HubspotPropertiesInput;
  inputAttachments: HubspotPropertiesInput;
  inputDate: HubspotPropertiesInput;
}

export interface FeedbackAttachment {
  name: string;
  path: string;
  /** In bytes. */
  size: number;
  type: string;
  extension: string;
  /** Storage key, set after the upload. */
  remoteUri?: string;
  /** True once the upload has finished or failed. */
  uploaded: boolean;
  error?: string;
}

// Triggers, handled by the feedback sagas.

export const saveHubspotProperties = createAction<HubspotPropertiesInput>('hubspot/saveHubspotProperties');

export const saveHubspotFeedback = createAction<FeedbackProperties & { callBackSuccess: () => void }>(
  'hubspot/saveHubspotFeedback',
);

export const uploadFeedbackFileToServer = createAction<{
  image: FeedbackAttachment;
  /** `key` is undefined if the upload was cancelled. */
  callBackSuccess: (key?: string) => void;
  callBackFailure: (message: string) => void;
}>('authentication/uploadFeedbackFileToServer');

export const cancelUploadFeedbackFileToServer = createAction('authentication/cancelUploadFeedbackFileToServer');
