import { createRef, type ReactNode } from 'react';
import type { ImageSourcePropType, ImageStyle, StyleProp } from 'react-native';
import type { ButtonProps } from '@/ui/components/Button';
import type { IconProps } from '@/ui/icons/Icon';

export interface AlertOptions {
  image?: ImageSourcePropType;
  /** In place of the picture's default size. */
  imageStyle?: StyleProp<ImageStyle>;
  /** Drawn when there is no picture. */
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
  /** In place of picture, title and content. */
  contentCustom?: () => ReactNode;
  contentBottom?: () => ReactNode;
  btnClose?: boolean;
}

interface AlertHandle {
  show(options: AlertOptions): void;
  clear(): void;
}

export const AlertModalProviderRef = createRef<AlertHandle>();

/** The one-button message of the whole app. Dropped while offline or before the app is drawn. */
export const AlertService = {
  show(options: AlertOptions) {
    // Always an action of its own, so that none is inherited from the call before.
    AlertModalProviderRef.current?.show({ ...options, onPressNo: () => options.onPressNo?.() });
  },
  close() {
    AlertModalProviderRef.current?.clear();
  },
};
