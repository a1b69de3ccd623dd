import { useCallback, useContext } from 'react';
import { GlobalContext } from '@/ui/globalContext';
import { HEADER_HEIGHT } from './homeLayout';

/** Until the bars have slid away. */
const DESELECTION_DELAY = 150;

/** Ends selecting; the count stays readable while its bar leaves. */
export function useEndSelection() {
  const { setIsMultipleMode, setSelectedList, currentOffset, resetAnimationData } = useContext(GlobalContext);
  return useCallback(() => {
    setIsMultipleMode(false);
    // Over a list scrolled past it, the header stays away.
    if (currentOffset.current >= HEADER_HEIGHT) resetAnimationData(HEADER_HEIGHT);
    setTimeout(() => setSelectedList([]), DESELECTION_DELAY);
  }, [setIsMultipleMode, setSelectedList, currentOffset, resetAnimationData]);
}
