import { hide, setOptions } from 'expo-splash-screen';
import { useEffect } from 'react';

/** The splash screen covers the wait for the stored state, after which the navigator is drawn. */
export function useSplashScreen() {
  useEffect(() => {
    setOptions({ fade: true });
    hide();
  }, []);
}
