import { useCallback, useContext } from 'react';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { useAppDispatch } from '@/state/storeHooks';
import { DeepLinkContext } from './DeepLinkProvider';
import { openListOfLink } from './listLinkSaga';

/** For the document screen: shows the Zurava, team and tab that a link names. */
export function useControlBrazePushNotification() {
  const dispatch = useAppDispatch();
  const { removePayload } = useContext(DeepLinkContext);

  const fetchOrg = useCallback(
    (url: string, teamId?: string, tab?: DocumentFilterTypes) =>
      dispatch(openListOfLink({ url, teamId, tab, callbackSuccess: removePayload })),
    [dispatch, removePayload],
  );

  return { fetchOrg };
}
