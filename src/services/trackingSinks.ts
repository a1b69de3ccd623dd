/*
 * Passes usage events on to outside receivers through four small classes, each exported as one
 * shared instance. Analytics, engagement and advertising go through the receivers, while the
 * fourth class writes to the recorder. Event names reach analytics and the recorder unchanged, but
 * the engagement receiver gets them in snake case with a suffix.
 */
import { SecureKey } from '@/platform/configuration';
import { isIOS } from '@/platform/platformFacts';
import { receivers } from '@/platform/receivers/receivers';
import type { Attributes } from '@/platform/receivers/receivers.types';
import { record } from '@/platform/recorder';
import { reportError } from '@/platform/reportError';
import { askTrackingConsent } from '@/platform/trackingConsent';
import type { UserData } from '@/state/records';
import { camelToSnakeCase } from './textHelpers';

export type EventAttributes = Attributes;

/** Its makers have closed it: its events stay with the recorder. */
class AwsService {
  readonly region = SecureKey('PINPOINT_REGION');

  init() {
    record('pinpoint', 'configure', { region: this.region, applicationId: SecureKey('PINPOINT_APP_ID') });
  }

  logEvent(name: string, attributes: EventAttributes) {
    record('pinpoint', name, attributes);
  }
}

class AnalyticsService {
  logScreen(name: string) {
    receivers.analytics.logScreen(name);
  }

  logEvent({ key, value }: { key: string; value: EventAttributes }) {
    receivers.analytics.logEvent(key, value);
  }
}

/** First, middle and last name; what stands between the first and the last word is the middle one. */
function splitPersonName(name = '') {
  // Outer blanks go first, so " Ana Maria Silva " gives "Ana" and "Maria Silva": everything after
  // the first word ends up in lastNames. A missing or empty name gives two empty strings.
  const [firstName = '', ...others] = name.trim().split(/\s+/);
  return { firstName, lastNames: others.join(' ') };
}

class BrazeService {
  login({ _id, email, name }: Partial<UserData>) {
    const { firstName, lastNames } = splitPersonName(name);
    receivers.engagement.changeUser({ id: _id, email, firstName, lastName: lastNames });
  }

  logEvent(name: string, attributes: EventAttributes) {
    receivers.engagement.logEvent(`${camelToSnakeCase(name)}_pinpoint`, attributes);
  }
}

class FacebookService {
  async init() {
    // A failure of the start-up or of the consent request is caught and reported here, so a caller
    // doesn't learn of it from the promise.
    try {
      receivers.advertising.initialize();
      if (isIOS) receivers.advertising.setTracking(await askTrackingConsent());
    } catch (error) {
      reportError(error);
    }
  }
}

export const AWS = new AwsService();
export const Analytics = new AnalyticsService();
export const Braze = new BrazeService();
export const Facebook = new FacebookService();
