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
} from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';

export const YES = 'Yes, notify me';
export const LATER = 'Maybe later';

/** Lets the system's settings open before the prompt closes. */
const LEAVING_DELAY = 500;

type Purpose = (typeof ELEMENT_PURPOSE_CLICK)[keyof typeof ELEMENT_PURPOSE_CLICK];

interface Prompt {
  purposes: { yes: Purpose; later: Purpose };
  /** Name of the screen or dialog, for tracking. */
  source: string;
  leave: () => void;
  /** Returns true if the prompt can close after this result. */
  isDone?: (result: PermissionResult) => boolean;
}

type PermissionResult = Awaited<ReturnType<typeof requestPermissionNotiNow>>;

const leavesOn: PermissionResult[] = ['granted', 'openSetting', 'blocked'];

/** Returns the button actions of a prompt for the notification permission. */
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
      // Stores the permission. On phones, returning to the app does that anyway, but browser prompts don't trigger it.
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
