import { BackHandler } from 'react-native';

/** The newest handler runs first. It returns true if it has handled the key. */
export function addBackHandler(handler: () => boolean) {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
