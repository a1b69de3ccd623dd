import { useEffect, useRef } from 'react';
import type { BottomSheetHandle } from './BottomSheet';

/** Opens a sheet on mount. The chosen action runs after it has closed, so that it can open something else. */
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
