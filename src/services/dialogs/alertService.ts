import { createRef, type ReactNode } from 'react';
import type { ImageSourcePropType, ImageStyle, StyleProp } from 'react-native';
import type { ButtonProps } from '@/ui/components/Button';
import type { IconProps } from '@/ui/icons/Icon';

export interface AlertOptions {
  image?: ImageSourcePropType;
  /** Replaces the image's default size. */
  imageStyle?: StyleProp<ImageStyle>;
  /** Shown if there is no image. */
  iconName?: IconProps['name'];
  iconProps?: IconProps;
  title?: string;
  content?: string;
  /** A link at the end of the content. */
  textUnderline?: string;
  onPressUnderLine?: () => void;
  labelButtonNo?: string;
  onPressNo?: () => void;
  buttonNoProps?: ButtonProps;
  isDisableBackdrop?: boolean;
  /** Replaces image, title and content. */
  contentCustom?: () => ReactNode;
  contentBottom?: () => ReactNode;
  btnClose?: boolean;
}

interface AlertHandle {
  show(options: AlertOptions): void;
  clear(): void;
}

export const AlertModalProviderRef = createRef<AlertHandle>();

/** The app's alert dialog, with one button. Ignored while offline or before the app has rendered. */
export const AlertService = {
  show(options: AlertOptions) {
    // Always set `onPressNo`, because the dialog would otherwise keep the one of the previous call.
    AlertModalProviderRef.current?.show({ ...options, onPressNo: () => options.onPressNo?.() });
  },
  close() {
    AlertModalProviderRef.current?.clear();
  },
};
