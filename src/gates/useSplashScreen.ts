import { useEffect } from 'react';
import { splashScreen } from '@/platform/splashScreen';

/** The splash screen covers the wait for the stored state, after which the navigator is drawn. */
export const useSplashScreen = () => useEffect(splashScreen.hide, []);
