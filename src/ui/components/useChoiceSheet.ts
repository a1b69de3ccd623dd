import { useEffect, useRef } from 'react';
import type { BottomSheetHandle } from './BottomSheet';

/** For a sheet that is open from the start. What is chosen in it runs once it has closed, and finds the screen free. */
export function useChoiceSheet(onClosed: () => void) {
  const ref = useRef<BottomSheetHandle>(null);
  const chosen = useRef<() => void>(undefined);
  useEffect(() => ref.current?.open(), []);
  return {
    sheet: {
      ref,
      onClosed: () => {
        onClosed();
        chosen.current?.();
      },
    },
    closeAnd: (act?: () => void) => {
      chosen.current = act;
      ref.current?.close();
    },
  };
}
