/*
 * Forwards the user, events and the launch link to Braze. The SDK is initialized when this module
 * is imported, so it precedes every call made through the exported object.
 */
import Braze from '@braze/react-native-sdk';
import { isIOS } from '../platformInfo';
import { readSecret } from '../settings/secrets';
import type { Engagement } from './telemetry.types';

Braze.initialize(readSecret(isIOS ? 'BRAZE_IOS_KEY' : 'BRAZE_ANDROID_KEY'), readSecret('BRAZE_ENDPOINT'));

export const engagement: Engagement = {
  changeUser: ({ id = '', email = '', firstName, lastName }) => {
    // Comes first, because the setters below apply to the current user.
    Braze.changeUser(id);
    Braze.setEmail(email);
    Braze.setFirstName(firstName);
    Braze.setLastName(lastName);
  },
  logEvent: (name, attributes) => Braze.logCustomEvent(name, attributes),
  // Resolves to undefined if there is no push payload or it has no URL.
  getLaunchLink: () => new Promise((resolve) => Braze.getInitialPushPayload((message) => resolve(message?.url))),
};
