import { useEffect, useRef } from 'react';
import type { BottomSheetHandle } from './BottomSheet';

/** Opens a sheet on mount. The chosen action runs after it has closed. */
export function useChoiceSheet(onClosed: () => void) {
  const ref = useRef<BottomSheetHandle>(null);
  useEffect(() => ref.current?.open(), []);
  return { sheet: { ref, onClosed }, closeAnd: (act?: () => void) => ref.current?.close(act) };
}
