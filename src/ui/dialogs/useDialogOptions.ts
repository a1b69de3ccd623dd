import { useCallback, useRef, useState } from 'react';
import { tapGuard } from './tapGuard';

const definedFields = <Options extends object>(options: Options) =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined)) as Partial<Options>;

/**
 * The state of a dialog that serves the whole app. A call while it shows adds to the options held; every other call
 * starts from the defaults, also while the dialog before is still on its way out.
 */
export function useDialogOptions<Options extends object>(defaults: Options) {
  const [state, setState] = useState({ isVisible: false, options: defaults });
  const showCount = useRef(0);
  const isActionRunning = useRef(false);

  const show = useCallback(
    (options: Options) => {
      showCount.current += 1;
      const isFresh = isActionRunning.current;
      setState((current) => ({
        isVisible: true,
        options: { ...(current.isVisible && !isFresh ? current.options : defaults), ...definedFields(options) },
      }));
    },
    [defaults],
  );

  const hide = useCallback(() => {
    tapGuard.block();
    setState((current) => ({ ...current, isVisible: false }));
  }, []);

  /** Runs a button's action and tells whether the dialog is still the one that was answered. */
  const runAction = useCallback((action: () => void) => {
    const before = showCount.current;
    isActionRunning.current = true;
    try {
      action();
    } finally {
      isActionRunning.current = false;
    }
    return showCount.current === before;
  }, []);

  const reset = useCallback(
    () => setState((current) => (current.isVisible ? current : { isVisible: false, options: defaults })),
    [defaults],
  );

  return { ...state, show, hide, runAction, reset };
}
