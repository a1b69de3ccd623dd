import { isIOS, isTablet } from '@/platform/platformInfo';
import { height } from '../theme/metrics';

// iPhones as tall as this have no home button, and a notch instead.
const isIPhoneWithNotch = isIOS && !isTablet() && height >= 812;

/** The bottom navigation bar's height; bars, toasts and buttons keep clear of it. */
export const TAB_BAR_HEIGHT = isIPhoneWithNotch ? 72 : 64;
