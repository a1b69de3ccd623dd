import { useCallback, useContext } from 'react';
import { setIsMultipleMode, setSelected } from '@/state/home/homeSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';
import { HEADER_HEIGHT } from './homeLayout';

/** Keeps the number of selected documents visible until the selection bar has slid out. */
const DESELECTION_DELAY_MS = 150;

/** Keeps the header hidden after the selection if the list is scrolled past it. */
export function useRestoreHeader() {
  const { currentOffset, resetAnimationData } = useContext(StaticContext);
  return useCallback(() => {
    if (currentOffset.current >= HEADER_HEIGHT) resetAnimationData(HEADER_HEIGHT);
  }, [currentOffset, resetAnimationData]);
}

export function useEndSelection() {
  const dispatch = useAppDispatch();
  const restoreHeader = useRestoreHeader();
  return useCallback(() => {
    dispatch(setIsMultipleMode(false));
    restoreHeader();
    setTimeout(() => dispatch(setSelected([])), DESELECTION_DELAY_MS);
  }, [dispatch, restoreHeader]);
}
