import { useWindowDimensions } from 'react-native';
import { isIOS } from '@/platform/platformInfo';

const TABLET_WIDTH = isIOS ? 720 : 600;

/** Checks the window's width, not the device: phones in landscape can match, and tablets in split view may not. */
export const useCheckIsWindowTablet = () => useWindowDimensions().width >= TABLET_WIDTH;
