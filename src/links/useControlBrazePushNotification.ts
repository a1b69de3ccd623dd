/*
 * Connects screens to the link saga: the returned function dispatches `openListOfLink` and hands
 * over `removePayload` as the success callback.
 */
import { useCallback, useContext } from 'react';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { useAppDispatch } from '@/state/storeHooks';
import { DeepLinkContext } from './DeepLinkProvider';
import { openListOfLink } from './listLinkSaga';

/** Returns `fetchOrg`, which selects the Zurava, team and tab of a link. */
export function useControlBrazePushNotification() {
  const dispatch = useAppDispatch();
  const { removePayload } = useContext(DeepLinkContext);

  // Memoized because `useHomeLinks` has it among its effect's dependencies, where a new function
  // on every render would run the effect again.
  const fetchOrg = useCallback(
    (url: string, teamId?: string, tab?: DocumentFilterTypes) =>
      dispatch(openListOfLink({ url, teamId, tab, callbackSuccess: removePayload })),
    [dispatch, removePayload],
  );

  return { fetchOrg };
}
