import { useCallback, useContext } from 'react';
import { setIsMultipleMode, setSelected } from '@/state/home/homeSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';
import { HEADER_HEIGHT } from './homeLayout';

/** Until the bars have slid away. */
const DESELECTION_DELAY = 150;

/** Over a list scrolled past it, the header stays away when selecting ends. */
export function useSettleHeader() {
  const { currentOffset, resetAnimationData } = useContext(StaticContext);
  return useCallback(() => {
    if (currentOffset.current >= HEADER_HEIGHT) resetAnimationData(HEADER_HEIGHT);
  }, [currentOffset, resetAnimationData]);
}

/** Ends selecting; the count stays readable while its bar leaves. */
export function useEndSelection() {
  const dispatch = useAppDispatch();
  const settleHeader = useSettleHeader();
  return useCallback(() => {
    dispatch(setIsMultipleMode(false));
    settleHeader();
    setTimeout(() => dispatch(setSelected([])), DESELECTION_DELAY);
  }, [dispatch, settleHeader]);
}
