import { createRef, type ReactNode } from 'react';
import type { ImageSourcePropType } from 'react-native';
import type { ButtonProps } from '@/ui/components/Button';
import type { IconProps } from '@/ui/icons/Icon';

export interface ConfirmOptions {
  image?: ImageSourcePropType;
  /** Shown if there is no image. */
  iconName?: IconProps['name'];
  iconProps?: IconProps;
  title?: string;
  content?: string;
  /** Replaces the content text. */
  renderContent?: () => ReactNode;
  /** Replaces everything above the buttons. */
  customAllContent?: () => ReactNode;
  labelButtonYes?: string;
  onPressYes?: (isTicked: boolean) => void;
  /** Without it, there is no decline button. */
  labelButtonNo?: string;
  onPressNo?: (isTicked: boolean) => void;
  buttonYesProps?: ButtonProps;
  buttonNoProps?: ButtonProps;
  checkBox?: boolean;
  contentCheckbox?: string;
  enableBackDrop?: boolean;
  /** Called whenever the dialog closes. */
  onClose?: () => void;
  /** Lets later questions wait instead of replacing this one, because the user would lose something. */
  mustBeAnswered?: boolean;
}

export interface ConfirmHandle {
  /** Returns true if the dialog opened. `onUnanswered` is called if it is closed or replaced without an answer. */
  show(options: ConfirmOptions & { onUnanswered: () => void }): boolean;
  close(): void;
}

export const ConfirmModalRef = createRef<ConfirmHandle>();

const ask = (options: ConfirmOptions) =>
  new Promise<'PressedYes'>((resolve, reject) => {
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

/** Resolves once a question that must be answered has closed. */
let closing: Promise<void> | undefined;

export const ConfirmModalService = {
  /** Resolves if the user presses the confirm button. Rejects if the dialog closes in any other way or can't open. */
  show(options: ConfirmOptions): Promise<'PressedYes'> {
    const answer = closing ? closing.then(() => ConfirmModalService.show(options)) : ask(options);
    // Also avoids unhandled rejections, since most callers only pass callbacks.
    const closed = answer.then(
      () => {},
      () => {},
    );
    if (options.mustBeAnswered && !closing) {
      closing = closed.then(() => {
        closing = undefined;
      });
    }
    return answer;
  },
  /** Resolves to true if the user presses the confirm button, otherwise to false. */
  isConfirmed: (options: ConfirmOptions) =>
    ConfirmModalService.show(options).then(
      () => true,
      () => false,
    ),
  close() {
    ConfirmModalRef.current?.close();
  },
};
