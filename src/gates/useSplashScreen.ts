import { useEffect } from 'react';
import { splashScreen } from '@/platform/screen/splashScreen';

/** Hides the splash screen on mount, which is when the stored state has loaded. */
export const useSplashScreen = () => useEffect(splashScreen.hide, []);
