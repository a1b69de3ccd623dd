import { isIOS } from '@/platform/platformInfo';
import { SecureKey } from '@/platform/settings/configuration';
import { linkedServices } from '@/platform/settings/linkedServices';
import { record } from '@/platform/telemetry/recorder';
import { reportError } from '@/platform/telemetry/reportError';
import { telemetry } from '@/platform/telemetry/telemetry';
import type { Attributes } from '@/platform/telemetry/telemetry.types';
import { requestTrackingConsent } from '@/platform/telemetry/trackingConsent';
import type { UserData } from '@/state/records';
import { camelToSnakeCase } from '../texts/textHelpers';

export type EventAttributes = Attributes;

/** Pinpoint has been discontinued, so its events only go to our own telemetry endpoint. */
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
    telemetry.analytics.logScreen(name);
  }

  logEvent({ key, value }: { key: string; value: EventAttributes }) {
    telemetry.analytics.logEvent(key, value);
  }
}

function splitPersonName(name = '') {
  const [firstName = '', ...others] = name.trim().split(/\s+/);
  return { firstName, lastNames: others.join(' ') };
}

class BrazeService {
  login({ _id, email, name }: Partial<UserData>) {
    const { firstName, lastNames } = splitPersonName(name);
    telemetry.engagement.changeUser({ id: _id, email, firstName, lastName: lastNames });
  }

  logEvent(name: string, attributes: EventAttributes) {
    telemetry.engagement.logEvent(`${camelToSnakeCase(name)}_pinpoint`, attributes);
  }
}

class FacebookService {
  async init() {
    try {
      telemetry.advertising.initialize();
      // Without the advertising service nobody is tracked, so iOS must not prompt the user for it.
      if (isIOS && linkedServices.includes('facebook')) {
        telemetry.advertising.setTracking(await requestTrackingConsent());
      }
    } catch (error) {
      reportError(error);
    }
  }
}

export const AWS = new AwsService();
export const Analytics = new AnalyticsService();
export const Braze = new BrazeService();
export const Facebook = new FacebookService();
