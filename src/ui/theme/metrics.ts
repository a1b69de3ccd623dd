import { Dimensions, PixelRatio, StatusBar } from 'react-native';
import { isAndroid, isIOS, isTablet } from '@/platform/platformInfo';

const appWindow = Dimensions.get('window');

/**
 * Shorter and longer side of the window at app start. They ignore later rotations and resizes. So use them, and all
 * sizes scaled with them, for pictures and text only. Layouts need `useWindowDimensions`; lint checks that.
 */
export const width = Math.min(appWindow.width, appWindow.height);
export const height = Math.max(appWindow.width, appWindow.height);

export const statusBarHeight = StatusBar.currentHeight ?? 0;
export const deviceHeight = height + statusBarHeight;
export const BUTTON_HEIGHT = 48;
export const TEXT_INPUT_HEIGHT = 56;
export const COMMENT_CENTER_HEIGHT = height * (isIOS ? 0.9 : 0.85);

export enum TypeDevice {
  PHONE = 'PHONE',
  IPAD_11_INCH_OR_TABLET = 'IPAD_11_INCH_OR_TABLET',
  IPAD_12_9_INCH = 'IPAD_12_9_INCH',
}

const design = isTablet() ? { width: 810, height: 1080 } : { width: 375, height: 812 };
const widthFactor = width / design.width;
const heightFactor = height / design.height;
const fontFactor = Math.min(widthFactor, heightFactor);

const density = PixelRatio.get();

const scaleToPixels = (size: number, factor: number) => {
  const snapped = Math.round(size * factor * density) / density;
  return Math.round(snapped) - (isAndroid ? 2 : 0);
};

/** Convert a size from the phone or tablet design to this device. */
export const scaleWidth = (size: number) => scaleToPixels(size, widthFactor);
export const scaleHeight = (size: number) => scaleToPixels(size, heightFactor);
/** Width of the share dialogs in the tablet design. Convert it with `useTabletWidth`. */
export const MODAL_SHARE_WIDTH = 640;

export const scaleFont = (size: number) => Math.ceil(size * fontFactor);

const isIPad = () => isIOS && isTablet();

/** Horizontal padding of a tablet's screen. */
export const getPaddingIpad = (windowWidth: number, extra = 0) => windowWidth / 6 - 70 + extra;

const MODERATE_SCALING_BASE = 350;

export const reSizeForIPad = (size: number) =>
  isIPad() ? size + ((width / MODERATE_SCALING_BASE) * size - size) * 2 : size;

export const getTypeDeviceByDimension = (): TypeDevice => {
  if (!isTablet()) return TypeDevice.PHONE;
  if (isAndroid) return TypeDevice.IPAD_11_INCH_OR_TABLET;
  return width === 834 && height === 1194 ? TypeDevice.IPAD_11_INCH_OR_TABLET : TypeDevice.IPAD_12_9_INCH;
};
