import type { RemoteMessage } from '@react-native-firebase/messaging';
import { keyValueStore } from './keyValueStore';
import { linkedServices } from './linkedServices';
import type { PushData, PushTopic } from './pushTopic.types';

const TAKEN_MESSAGE = 'tavix:launch-message';

/** Each once: Android hands one out again when the app is opened anew, or when somebody else has signed in. */
function take(message: RemoteMessage | null) {
  if (!message?.messageId || message.messageId === keyValueStore.getString(TAKEN_MESSAGE)) return undefined;
  keyValueStore.set(TAKEN_MESSAGE, message.messageId);
  return (message.data ?? {}) as PushData;
}

function connect(): PushTopic {
  // Loaded only where it is linked: without its native half it fails at once.
  const firebase: typeof import('@react-native-firebase/messaging') = require('@react-native-firebase/messaging');
  const messaging = firebase.getMessaging();
  return {
    subscribe: (topic) => firebase.subscribeToTopic(messaging, topic),
    unsubscribe: (topic) => firebase.unsubscribeFromTopic(messaging, topic),
    onOpened: (listener) =>
      firebase.onNotificationOpenedApp(messaging, (message) => {
        const data = take(message);
        if (data) listener(data);
      }),
    takeLaunchMessage: async () => take(await firebase.getInitialNotification(messaging)),
  };
}

const noTopic: PushTopic = {
  subscribe: async () => {},
  unsubscribe: async () => {},
  onOpened: () => () => {},
  takeLaunchMessage: async () => undefined,
};

export const pushTopic = linkedServices.includes('firebase') ? connect() : noTopic;
