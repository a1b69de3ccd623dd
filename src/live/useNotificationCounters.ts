import { useEffect, useRef } from 'react';
import { useMissedUpdates } from '@/documents/useMissedUpdates';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { renewCounters } from '@/state/notification/notificationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/** Live updates keep the counters; this makes up for those that have passed by. */
export function useNotificationCounters() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isActive = useAppStateChange() === AppStateStatus.active;
  const missedUpdates = useMissedUpdates();
  const madeUpFor = useRef(missedUpdates);

  useEffect(() => {
    if (!userId || !isActive || madeUpFor.current === missedUpdates) return;
    madeUpFor.current = missedUpdates;
    dispatch(renewCounters());
  }, [dispatch, userId, isActive, missedUpdates]);
}
