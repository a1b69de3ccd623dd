import { getMessaging, onMessage, subscribeToTopic, unsubscribeFromTopic } from '@react-native-firebase/messaging';
import type { PushData, PushTopic } from './pushTopic.types';

export const pushTopic: PushTopic = {
  subscribe: (topic) => subscribeToTopic(getMessaging(), topic),
  unsubscribe: (topic) => unsubscribeFromTopic(getMessaging(), topic),
  onMessage: (listener) => onMessage(getMessaging(), async ({ data }) => listener((data ?? {}) as PushData)),
};
