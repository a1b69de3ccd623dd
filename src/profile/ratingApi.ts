import { gql } from '@apollo/client';
import { mutate } from '@/services/requests/calls';
import type { MobileFeedback } from '@/state/rating/ratingSlice';
import type { MobileFeedbackModalStatus } from '@/state/records';

const UPDATE_MOBILE_FEEDBACK_API = gql`
  mutation UpdateMobileFeedbackModalStatus($input: MobileFeedbackModalStatusInput!) {
    updateMobileFeedbackModalStatus(input: $input) {
      mobileFeedbackModalStatus { status nextModalAppearanceTime }
    }
  }
`;

interface Answer {
  updateMobileFeedbackModalStatus?: { mobileFeedbackModalStatus?: MobileFeedbackModalStatus };
}

export const updateMobileFeedbackApi = (input: MobileFeedback) => mutate<Answer>(UPDATE_MOBILE_FEEDBACK_API, { input });
