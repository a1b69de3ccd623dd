import { useEffect, useState } from 'react';
import { randomId } from '@/platform/basics/randomId';
import { reportError } from '@/platform/telemetry/reportError';
import { setEventId } from '@/state/documentUpload/documentUploadSlice';
import type { UserData } from '@/state/records';
import { dispatch, getState } from '../storeAccess';
import { checkURL, FILE_REGEX, OPEN_FORM, SHARE_EXTENSION_REGEX, STATIC_TEMPLATES } from '../texts/linkPatterns';
import { describeDevice, describeUser, type TrackedUser } from './commonAttributes';
import { LogRocketService } from './sessionReplay';
import { AppOpenSource, ELEMENT_PURPOSE_CLICK, FlowSource, TRACKING_EVENT } from './trackingConstants';
import { Analytics, AWS, Braze, type EventAttributes, Facebook } from './trackingSinks';

interface ClickRecord {
  elementName: string;
  elementPurpose: string;
  elementValue: string;
  tagName: string;
  flow?: string;
  eventId?: string;
}

const FLOW_EVENTS: string[] = [
  TRACKING_EVENT.PDF_OPEN,
  TRACKING_EVENT.UPLOAD_DOCUMENT,
  TRACKING_EVENT.USER_SIGN_IN,
  TRACKING_EVENT.USER_SIGN_UP,
  TRACKING_EVENT.OWL_SHOW_TOAST,
];

const FLOW_CLICKS: string[] = [ELEMENT_PURPOSE_CLICK.CLICK_SIGN_IN, ELEMENT_PURPOSE_CLICK.CHANGE_NOT_SAVED];

function findAppOpenSource(url: string) {
  if (checkURL(url, SHARE_EXTENSION_REGEX) || checkURL(url, FILE_REGEX)) return AppOpenSource.OPEN_WITH_TAVIX;
  const isTemplate = checkURL(url, OPEN_FORM) || checkURL(url, STATIC_TEMPLATES);
  return isTemplate ? AppOpenSource.TEMPLATES_LIBRARY : AppOpenSource.DEEP_LINK;
}

class TrackingService {
  getCommonAttributeWithoutInfoUser = describeDevice;

  async getCommonAttribute(user?: TrackedUser) {
    return { ...(await describeDevice()), ...describeUser(user) };
  }

  /** Adds how the user came here, and an ID that groups the events of one shared file. */
  getShareExtensionAttribute<Attributes extends EventAttributes>(attributes: Attributes): Attributes {
    const { shareExtensionFileWaitingLogin, eventId } = getState().documentUpload;
    const flow = shareExtensionFileWaitingLogin ? FlowSource.OPEN_WITH_TAVIX : FlowSource.DIRECT;
    return {
      ...attributes,
      flow: attributes.flow || flow,
      ...(!attributes.eventId && eventId && { eventId }),
    };
  }

  async getCommonAttributeForSignUpByEmailPassword(user: Partial<UserData>) {
    return { ...(await describeDevice()), TavixUserId: user._id ?? '' };
  }

  logEventClick({ elementName, elementPurpose, elementValue, tagName, flow, eventId }: ClickRecord) {
    const click = {
      elementName,
      elementPurpose,
      elementValue,
      tagName,
      ...(flow && { flow }),
      ...(eventId && { eventId }),
    };
    const isInFlow = FLOW_CLICKS.includes(elementPurpose);
    return this.logEvent(TRACKING_EVENT.CLICK, isInFlow ? this.getShareExtensionAttribute(click) : click);
  }

  /** Never throws. */
  async logEvent(name: string, attributes: EventAttributes = {}, user?: TrackedUser) {
    try {
      const merged: EventAttributes = { ...(await this.getCommonAttribute(user)), ...attributes };
      const event = FLOW_EVENTS.includes(name) ? this.getShareExtensionAttribute(merged) : merged;
      AWS.logEvent(name, event);
      Analytics.logEvent({ key: name, value: event });
      if (name !== TRACKING_EVENT.CLICK && event.TavixUserId) Braze.logEvent(name, event);
      LogRocketService.track({ eventName: name, attributes: event });
    } catch (error) {
      reportError(error);
    }
  }

  async logEventForSignUpByEmailPassword(user: Partial<UserData>) {
    return this.logEvent(TRACKING_EVENT.USER_SIGN_UP, await this.getCommonAttributeForSignUpByEmailPassword(user));
  }

  async logScreen(screenName: string) {
    const { currentUser } = getState().authentication;
    const event = { ...(await this.getCommonAttribute()), screenName };
    Analytics.logScreen(screenName);
    AWS.logEvent(TRACKING_EVENT.SCREEN_VIEW, event);
    if (currentUser._id) Braze.logEvent(TRACKING_EVENT.SCREEN_VIEW, event);
    LogRocketService.tagPage(screenName);
  }

  logAppOpen(flow?: string, url?: string) {
    const source = url ? findAppOpenSource(url) : flow;
    return source ? this.logEvent(TRACKING_EVENT.APP_OPEN, { flow: source }) : Promise.resolve();
  }

  logAppOpenShareExtension() {
    const eventId = randomId();
    dispatch(setEventId(eventId));
    return this.logEvent(TRACKING_EVENT.APP_OPEN_SHARE_EXTENSION, { eventId });
  }

  logConfirmLowMemoryWarningModal() {
    return this.logEvent(TRACKING_EVENT.CONFIRM_LOW_MEM_WARNING, {
      modalName: 'lowMemoryWarning',
      modalPurpose: 'Warn users when their device is low on memory',
    });
  }
}

export const TrackingEvent = new TrackingService();

/** Configures product analytics once. Returns true from then on. */
export function useAws() {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    try {
      AWS.init();
      setIsReady(true);
    } catch {
      // Later events are sent anyway.
    }
  }, []);
  return isReady;
}

export function useFacebook() {
  useEffect(() => {
    Facebook.init();
  }, []);
}
