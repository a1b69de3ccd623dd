import {
  getInitialNotification,
  getMessaging,
  onNotificationOpenedApp,
  subscribeToTopic,
  unsubscribeFromTopic,
} from '@react-native-firebase/messaging';
import { keyValueStore } from './keyValueStore';
import { namedServices } from './namedServices';
import type { PushData, PushTopic } from './pushTopic.types';

const TAKEN_MESSAGE = 'tavix:launch-message';

const firebaseTopic: PushTopic = {
  subscribe: (topic) => subscribeToTopic(getMessaging(), topic),
  unsubscribe: (topic) => unsubscribeFromTopic(getMessaging(), topic),
  onOpened: (listener) => onNotificationOpenedApp(getMessaging(), ({ data }) => listener((data ?? {}) as PushData)),

  async takeLaunchMessage() {
    const message = await getInitialNotification(getMessaging());
    // Android hands it out again when the app is opened anew from the list of recent ones.
    if (!message?.messageId || message.messageId === keyValueStore.getString(TAKEN_MESSAGE)) return undefined;
    keyValueStore.set(TAKEN_MESSAGE, message.messageId);
    return message.data as PushData | undefined;
  },
};

const noTopic: PushTopic = {
  subscribe: async () => {},
  unsubscribe: async () => {},
  onOpened: () => () => {},
  takeLaunchMessage: async () => undefined,
};

export const pushTopic = namedServices.includes('firebase') ? firebaseTopic : noTopic;
