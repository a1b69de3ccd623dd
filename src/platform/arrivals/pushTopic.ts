import type { RemoteMessage } from '@react-native-firebase/messaging';
import { linkedServices } from '../settings/linkedServices';
import { keyValueStore } from '../storage/keyValueStore';
import type { PushData, PushTopic } from './pushTopic.types';

const HANDLED_MESSAGE_KEY = 'tavix:launch-message';

/** Returns a message's data only once: Android delivers it again when the app is reopened, even to another user. */
function take(message: RemoteMessage | null) {
  if (!message?.messageId || message.messageId === keyValueStore.getString(HANDLED_MESSAGE_KEY)) return undefined;
  keyValueStore.set(HANDLED_MESSAGE_KEY, message.messageId);
  return (message.data ?? {}) as PushData;
}

function connect(): PushTopic {
  // Required on demand: without its native module, the package throws as soon as it is loaded.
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
    consumeLaunchMessage: async () => take(await firebase.getInitialNotification(messaging)),
  };
}

const noTopic: PushTopic = {
  subscribe: async () => {},
  unsubscribe: async () => {},
  onOpened: () => () => {},
  consumeLaunchMessage: async () => undefined,
};

export const pushTopic = linkedServices.includes('firebase') ? connect() : noTopic;
