import { useState } from 'react';
import { storeReview } from '@/platform/storeReview';
import { ModalRatingPromptType, RatingService } from '@/services/dialogs/ratingService';
import { extractError } from '@/services/errors/extractError';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { RatingModalStatus } from '@/state/authentication/authenticationEnums';
import { HUBSPOT_PROPERTY } from '@/state/profile/feedbackTriggers';
import { feedback, updateMobileFeedback } from '@/state/rating/ratingSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { logEventRatingPrompt, RatingPromptButtonName } from './logEventRatingPrompt';

const { GENERAL, LIKE, THANK_LIKE, THANK_DISLIKE } = ModalRatingPromptType;

async function requestReview() {
  try {
    await storeReview.request();
  } catch (error) {
    const { code, message } = extractError(error);
    void TrackingEvent.logEvent(TRACKING_EVENT.ENABLE_RATING_PROMPT_ERROR, { code, message });
  }
}

/** State and actions of the rating prompt. */
export function useRatingPrompt() {
  const dispatch = useAppDispatch();
  const [mode, setMode] = useState<ModalRatingPromptType>(GENERAL);
  const [isVisible, setIsVisible] = useState(false);
  const [text, setText] = useState('');

  const hide = () => {
    setText('');
    setIsVisible(false);
  };

  const isQuestion = mode !== THANK_LIKE && mode !== THANK_DISLIKE;

  return {
    mode,
    isVisible,
    text,
    setText,
    show(next: ModalRatingPromptType) {
      setMode(next);
      setIsVisible(true);
    },
    hide,

    dislike() {
      void logEventRatingPrompt(RatingPromptButtonName.DISLIKE);
      RatingService.openModalDislike();
    },

    async like() {
      if (!(await storeReview.isAvailable().catch(() => false))) {
        RatingService.openModalLike();
        return;
      }
      hide();
      dispatch(updateMobileFeedback({ status: RatingModalStatus.HIDE, isRateLater: false }));
      void logEventRatingPrompt(RatingPromptButtonName.LIKE);
      await requestReview();
    },

    send() {
      const isLike = mode === LIKE;
      const key = isLike
        ? HUBSPOT_PROPERTY.TAVIX_MOBILE_POSITIVE_FEEDBACK
        : HUBSPOT_PROPERTY.TAVIX_MOBILE_NEGATIVE_FEEDBACK;
      dispatch(feedback({ key, value: text, isRateLater: false, status: RatingModalStatus.HIDE }));
      void logEventRatingPrompt(
        isLike ? RatingPromptButtonName.SEND_POSITIVE_FEEDBACK : RatingPromptButtonName.SEND_NEGATIVE_FEEDBACK,
      );
      setText('');
      if (isLike) RatingService.openModalThankLike();
      else RatingService.openModalThankDisLike();
    },

    /** Closing a question postpones it. */
    close() {
      hide();
      if (!isQuestion) return;
      dispatch(updateMobileFeedback({ status: RatingModalStatus.HIDE, isRateLater: true }));
      void logEventRatingPrompt(RatingPromptButtonName.LATER);
    },
  };
}
