import { useCallback, useRef, useState } from 'react';
import { tapGuard } from './tapGuard';

const definedFields = <Options extends object>(options: Options) =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined)) as Partial<Options>;

/**
 * State of a dialog that the whole app shares. Calling `show` while it is open merges the options. They start from the
 * defaults if the dialog is new, if the previous one is closing, or if one of its buttons calls `show`.
 */
export function useDialogOptions<Options extends object>(defaults: Options) {
  const [state, setState] = useState({ isVisible: false, options: defaults });
  const showCount = useRef(0);
  const isActionRunning = useRef(false);

  const show = useCallback(
    (options: Options, isNew = false) => {
      showCount.current += 1;
      const isFresh = isNew || isActionRunning.current;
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

  /** Runs a button's action. Returns false if the action has opened the dialog again. */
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
