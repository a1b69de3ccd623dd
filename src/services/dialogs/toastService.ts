import { createRef, type ReactNode } from 'react';

export enum ToastType {
  Success = 1,
  Info = 2,
  Error = 3,
  Warning = 4,
}

interface ToastOptions {
  msg?: string;
  /** Shown if there is no message. */
  renderContent?: () => ReactNode;
}

interface SuccessToastOptions extends ToastOptions {
  /** Shows "Undo" instead of the close icon. */
  useUndo?: boolean;
  onUndo?: () => void;
}

interface ToastHandle {
  showToast(
    message: string,
    renderContent: (() => ReactNode) | undefined,
    type: ToastType,
    useUndo?: boolean,
    onUndo?: () => void,
  ): void;
  closeAll(): void;
  /** Shows toasts at the top of the window until the returned function is called. */
  moveToastsToTop(): () => void;
}

export const ToastRef = createRef<ToastHandle>();

const show =
  (type: ToastType) =>
  ({ msg = '', renderContent }: ToastOptions) =>
    ToastRef.current?.showToast(msg, renderContent, type);

export const ToastService = {
  success({ msg = '', renderContent, useUndo = false, onUndo }: SuccessToastOptions) {
    ToastRef.current?.showToast(msg, renderContent, ToastType.Success, useUndo, onUndo);
  },
  warning: show(ToastType.Warning),
  info: show(ToastType.Info),
  error: show(ToastType.Error),
  closeAll: () => ToastRef.current?.closeAll(),
  /** Call this when something opens where toasts appear, and the returned function when it closes. */
  moveToastsToTop: () => ToastRef.current?.moveToastsToTop(),
};
