import { deviceInfo } from '@/platform/deviceInfo';
import { isIOS } from '@/platform/platformInfo';
import { getState } from '@/services/storeAccess';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';

export const RatingPromptButtonName = {
  LIKE: 'like',
  DISLIKE: 'dislike',
  LATER: 'later',
  SEND_POSITIVE_FEEDBACK: 'sendPositiveFeedback',
  SEND_NEGATIVE_FEEDBACK: 'sendNegativeFeedback',
} as const;
export type RatingPromptButtonName = (typeof RatingPromptButtonName)[keyof typeof RatingPromptButtonName];

export async function logEventRatingPrompt(buttonName: RatingPromptButtonName) {
  const { authentication, rating } = getState();
  await TrackingEvent.logEvent(TRACKING_EVENT.RATING_PROMPT, {
    buttonName,
    device_id: await deviceInfo.getUniqueId(),
    user_id: authentication.currentUser._id ?? '',
    user_os: `${deviceInfo.brand} ${deviceInfo.model}`,
    client_type: isIOS ? 'ios' : 'android',
    timestamp: String(Math.floor(Date.now() / 1000)),
    source: rating.source ?? '',
  });
}
