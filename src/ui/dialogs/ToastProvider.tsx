/*
 * Holds the list of visible toasts and fills `ToastRef` with the functions that change it, so
 * toasts can be requested without access to this component. The list is drawn through a toast
 * portal, which needs a mounted `PortalHost`. Each item reports its own end through `onClose`,
 * which takes it off the list.
 */
import { type ReactNode, useCallback, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ToastRef, ToastType } from '@/services/dialogs/toastService';
import { TAB_BAR_HEIGHT } from '../components/tabBarHeight';
import { Portal } from './PortalHost';
import { ToastItem } from './ToastItem';

export const TOAST_BOTTOM = TAB_BAR_HEIGHT + 8;

interface ToastEntry {
  id: number;
  message: string;
  type: ToastType;
  renderContent?: () => ReactNode;
  useUndo?: boolean;
  onUndo?: () => void;
}

/** Renders the toasts of `ToastService`, the newest at the bottom. */
export function ToastProvider() {
  const [toasts, setToasts] = useState<ToastEntry[]>([]);
  // A count, not a flag: if two dialogs are open and one closes, 1 remains and the toasts stay at
  // the top.
  const [opened, setOpened] = useState(0);
  const isDialogOpen = opened > 0;
  const { top } = useSafeAreaInsets();
  // Ids are not reused, so a repeated error gets a new key and with it a new item with its full
  // time.
  const lastId = useRef(0);

  useImperativeHandle(
    ToastRef,
    () => ({
      showToast(message, renderContent, type, useUndo, onUndo) {
        if (!message && !renderContent) return;
        // Adds the toast only after the calling code has finished. The id is taken at that point
        // too.
        setTimeout(() => {
          lastId.current += 1;
          const toast = { id: lastId.current, message, renderContent, type, useUndo, onUndo };
          // Requests that were sent together often fail together, but the user needs to see that only once.
          const isRepeated = (shown: ToastEntry) => type === ToastType.Error && !!message && shown.message === message;
          // Two errors saying "Failed" leave one, at the bottom; two equal success messages both
          // stay.
          setToasts((shown) => [...shown.filter((each) => !isRepeated(each)), toast]);
        });
      },
      closeAll: () => setToasts([]),
      // Each caller must call the returned function exactly once, or the count no longer matches
      // what is open.
      moveToastsToTop() {
        setOpened((count) => count + 1);
        return () => setOpened((count) => count - 1);
      },
    }),
    [],
  );

  const remove = useCallback((id: number) => setToasts((shown) => shown.filter((toast) => toast.id !== id)), []);

  if (toasts.length === 0) return null;
  return (
    <Portal isToast>
      <View style={[styles.stack, isDialogOpen ? { top } : styles.low]}>
        {toasts.map(({ id, ...toast }) => (
          <ToastItem key={id} {...toast} onClose={() => remove(id)} />
        ))}
      </View>
    </Portal>
  );
}

const styles = StyleSheet.create({
  stack: { position: 'absolute', left: 0, right: 0, zIndex: 99, pointerEvents: 'box-none' },
  low: { bottom: TOAST_BOTTOM },
});
