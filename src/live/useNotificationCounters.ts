import { useMakingUp } from '@/documents/useMissedUpdates';
import { getState } from '@/services/storeAccess';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { renewCounters } from '@/state/notification/notificationSlice';
import { useAppDispatch } from '@/state/storeHooks';

/** Live updates keep the counters; this makes up for those that have passed by. */
export function useNotificationCounters() {
  const dispatch = useAppDispatch();
  useMakingUp(() => {
    if (getCurrentUserId(getState())) dispatch(renewCounters());
  });
}
