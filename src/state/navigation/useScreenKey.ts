import { NavigationRouteContext } from '@react-navigation/native';
import { useCallback, useContext } from 'react';
import { NavigationService, type ScreenKey } from './navigationService';

/** Returns the key of the screen that contains the component. Undefined in dialogs, which belong to no screen. */
export const useScreenKey = () => useContext(NavigationRouteContext)?.key as ScreenKey | undefined;

/** Returns a function that closes the screen that contains the component. */
export function useGoBack() {
  const screen = useScreenKey();
  return useCallback(() => NavigationService.goBack(screen), [screen]);
}
