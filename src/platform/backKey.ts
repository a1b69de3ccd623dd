import { BackHandler } from 'react-native';

/** The newest handler is asked first; one that answers true has used the key up. */
export function addBackHandler(handler: () => boolean) {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
