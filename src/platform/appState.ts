/*
 * Passes on React Native's app state, with a plain function to end a subscription.
 */
import { AppState, type AppStateStatus } from 'react-native';

export type { AppStateStatus };

export const getAppState = () => AppState.currentState;

export function onAppStateChange(listener: (state: AppStateStatus) => void) {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}
