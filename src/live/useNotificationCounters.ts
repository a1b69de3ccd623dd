import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { getState } from '@/services/storeAccess';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { renewCounters } from '@/state/notification/notificationSlice';
import { useAppDispatch } from '@/state/storeHooks';

/** Refetches the counters after a reconnect, because live updates may have been missed. */
export function useNotificationCounters() {
  const dispatch = useAppDispatch();
  useRefetchOnReconnect(() => {
    if (getCurrentUserId(getState())) dispatch(renewCounters());
  });
}
