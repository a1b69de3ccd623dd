import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { getState } from '@/services/storeAccess';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { renewCounters } from '@/state/notification/notificationSlice';
import { useAppDispatch } from '@/state/storeHooks';

/** Live updates keep the counters; this makes up for those that have passed by. */
export function useNotificationCounters() {
  const dispatch = useAppDispatch();
  useRefetchOnReconnect(() => {
    if (getCurrentUserId(getState())) dispatch(renewCounters());
  });
}
