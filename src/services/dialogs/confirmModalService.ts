import { createRef, type ReactNode } from 'react';
import type { ImageSourcePropType } from 'react-native';
import type { ButtonProps } from '@/ui/components/Button';
import type { IconProps } from '@/ui/icons/Icon';

export interface ConfirmOptions {
  image?: ImageSourcePropType;
  /** Drawn when there is no picture. */
  iconName?: IconProps['name'];
  iconProps?: IconProps;
  title?: string;
  content?: string;
  /** In place of the content text. */
  renderContent?: () => ReactNode;
  /** In place of everything above the buttons. */
  customAllContent?: () => ReactNode;
  labelButtonYes?: string;
  onPressYes?: (isTicked: boolean) => void;
  /** No decline button without it. */
  labelButtonNo?: string;
  onPressNo?: (isTicked: boolean) => void;
  buttonYesProps?: ButtonProps;
  buttonNoProps?: ButtonProps;
  checkBox?: boolean;
  contentCheckbox?: string;
  enableBackDrop?: boolean;
  /** Whatever closes the dialog. */
  onClose?: () => void;
}

export interface ConfirmHandle {
  /** Tells whether the dialog opened. `onUnanswered` runs when it closes or is replaced without an answer. */
  show(options: ConfirmOptions & { onUnanswered: () => void }): boolean;
  close(): void;
}

export const ConfirmModalRef = createRef<ConfirmHandle>();

export const ConfirmModalService = {
  /** Succeeds after the confirm button; fails after every other end, and at once when the dialog can't open. */
  show(options: ConfirmOptions): Promise<'PressedYes'> {
    const answer = new Promise<'PressedYes'>((resolve, reject) => {
      const hasOpened = ConfirmModalRef.current?.show({
        ...options,
        onPressYes: (isTicked) => {
          options.onPressYes?.(isTicked);
          resolve('PressedYes');
        },
        onPressNo: (isTicked) => {
          options.onPressNo?.(isTicked);
          reject();
        },
        onUnanswered: reject,
      });
      if (!hasOpened) reject();
    });
    // Most callers only pass actions: their "no" must not count as an unhandled failure.
    answer.catch(() => {});
    return answer;
  },
  /** False after every end but the confirm button. */
  isConfirmed: (options: ConfirmOptions) =>
    ConfirmModalService.show(options).then(
      () => true,
      () => false,
    ),
  close() {
    ConfirmModalRef.current?.close();
  },
};
