import {
  checkRequestPermissionNotification,
  requestPermissionNotiLater,
  requestPermissionNotiNow,
} from '@/services/pushPermission';
import { delay } from '@/services/requestHelpers';
import {
  ELEMENT_NAME_CLICK,
  type ELEMENT_PURPOSE_CLICK,
  TAG_NAME_CLICK,
  TRACKING_EVENT,
} from '@/services/trackingConstants';
import { TrackingEvent } from '@/services/trackingEvent';

export const YES = 'Yes, notify me';
export const LATER = 'Maybe later';

/** Long enough for the system's own page to cover the prompt first. */
const LEAVING_DELAY = 500;

type Purpose = (typeof ELEMENT_PURPOSE_CLICK)[keyof typeof ELEMENT_PURPOSE_CLICK];

interface Prompt {
  purposes: { yes: Purpose; later: Purpose };
  /** Where the question stood, as it is tracked. */
  source: string;
  leave: () => void;
  /** Whether the prompt has done its part with this answer. */
  isDone?: (result: PermissionResult) => boolean;
}

type PermissionResult = Awaited<ReturnType<typeof requestPermissionNotiNow>>;

const leavesOn: PermissionResult[] = ['granted', 'openSetting', 'blocked'];

/** The two answers that every question for the notification permission offers. */
export function createPushPrompt({ purposes, source, leave, isDone = (result) => leavesOn.includes(result) }: Prompt) {
  const trackClick = (elementValue: string, elementName: string, elementPurpose: Purpose) =>
    void TrackingEvent.logEventClick({ elementName, elementPurpose, elementValue, tagName: TAG_NAME_CLICK.BUTTON });

  return {
    async allow() {
      trackClick(YES, ELEMENT_NAME_CLICK.ALLOW_NOTIFICATIONS, purposes.yes);
      const result = await requestPermissionNotiNow();
      void TrackingEvent.logEvent(TRACKING_EVENT.USER_CLICKED_ALLOW, {
        isAllowClicked: String(result === 'granted'),
        source,
      });
      // Stores it. A browser's own question doesn't send the app to the background, so nobody else would.
      if (result === 'granted') await checkRequestPermissionNotification();
      else if (isDone(result)) await delay(LEAVING_DELAY);
      if (isDone(result)) leave();
    },

    postpone() {
      trackClick(LATER, ELEMENT_NAME_CLICK.MAYBE_LATER, purposes.later);
      requestPermissionNotiLater();
      leave();
    },
  };
}
