import { gql } from '@apollo/client';
import { BasicResponseData } from '@/services/graphql/fragments';
import { mutate } from '@/services/requests/calls';
import { apiEndpoint } from '@/services/rest/endpoints';
import { api } from '@/services/rest/restClient';
import type { FeedbackProperties, HubspotPropertiesInput } from '@/state/profile/feedbackTriggers';
import type { BasicResponse } from '@/state/records';

const SAVE_HUBSPOT_PROPERTIES = gql`
  mutation saveHubspotProperties($input: HubspotPropertiesInput!) {
    saveHubspotProperties(input: $input) { ...BasicResponseData }
  }
  ${BasicResponseData}
`;

const SAVE_FEEDBACK = gql`
  mutation saveHubspotProperties(
    $inputScore: HubspotPropertiesInput!
    $inputMsg: HubspotPropertiesInput!
    $inputAttachments: HubspotPropertiesInput!
    $inputDate: HubspotPropertiesInput!
  ) {
    score: saveHubspotProperties(input: $inputScore) { ...BasicResponseData }
    msg: saveHubspotProperties(input: $inputMsg) { ...BasicResponseData }
    attachments: saveHubspotProperties(input: $inputAttachments) { ...BasicResponseData }
    date: saveHubspotProperties(input: $inputDate) { ...BasicResponseData }
  }
  ${BasicResponseData}
`;

export const saveHubspotPropertiesApi = (input: HubspotPropertiesInput) =>
  mutate<{ saveHubspotProperties: BasicResponse }>(SAVE_HUBSPOT_PROPERTIES, { input });

export const saveHubspotFeedbackApi = (properties: FeedbackProperties) =>
  mutate<Record<'score' | 'msg' | 'attachments' | 'date', BasicResponse>>(SAVE_FEEDBACK, { ...properties });

/** The response contains the key of the stored file. */
export const uploadFeedbackFileToServerApi = (form: FormData) =>
  api.post<string>(apiEndpoint.feedback.uploadMobileFeedbackFiles, form, {
    headers: { 'Content-Type': 'multipart/form-data' },
  });
