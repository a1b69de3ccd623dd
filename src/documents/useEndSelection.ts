import { useCallback, useContext } from 'react';
import { setIsMultipleMode, setSelected } from '@/state/home/homeSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';
import { HEADER_HEIGHT } from './homeLayout';

/** Until the bars have slid away. */
const DESELECTION_DELAY_MS = 150;

/** Over a list scrolled past it, the header stays away when selecting ends. */
export function useRestoreHeader() {
  const { currentOffset, resetAnimationData } = useContext(StaticContext);
  return useCallback(() => {
    if (currentOffset.current >= HEADER_HEIGHT) resetAnimationData(HEADER_HEIGHT);
  }, [currentOffset, resetAnimationData]);
}

/** Ends selecting; the count stays readable while its bar leaves. */
export function useEndSelection() {
  const dispatch = useAppDispatch();
  const restoreHeader = useRestoreHeader();
  return useCallback(() => {
    dispatch(setIsMultipleMode(false));
    restoreHeader();
    setTimeout(() => dispatch(setSelected([])), DESELECTION_DELAY_MS);
  }, [dispatch, restoreHeader]);
}
