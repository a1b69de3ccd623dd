import { useWindowDimensions } from 'react-native';
import { isIOS } from '@/platform/platformInfo';

const TABLET_WIDTH = isIOS ? 720 : 600;

/** Whether the window has the room of a tablet's: a phone on its side may, a tablet's narrow part may not. */
export const useCheckIsWindowTablet = () => useWindowDimensions().width >= TABLET_WIDTH;
