import { isIOS, isTablet } from '@/platform/platformInfo';
// biome-ignore lint/style/noRestrictedImports: iPhone windows can't be resized
import { height } from '../theme/metrics';

// iPhones with at least this height have a notch instead of a home button.
const isIPhoneWithNotch = isIOS && !isTablet() && height >= 812;

/** Height of the bottom navigation bar. Other bars, toasts and buttons are placed above it. */
export const TAB_BAR_HEIGHT = isIPhoneWithNotch ? 72 : 64;
