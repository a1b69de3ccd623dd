/*
 * Turns the route's list parameters into a selected Zurava, team and tab, and also follows the
 * pending deep links. The parameters stay on the route until the session is verified and the
 * workspace has been selected. Then they are cleared and passed to `fetchOrg`, which starts the
 * link saga.
 */
import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { getFetchTokenSuccessState, getFinishedSetZurava } from '@/state/authentication/authenticationSelectors';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { useAppSelector } from '@/state/storeHooks';
import { useControlBrazePushNotification } from './useControlBrazePushNotification';
import { useDeepLinks } from './useDeepLinks';

interface ListParams {
  orgId?: string;
  teamId?: string;
  selectedTabValue?: DocumentFilterTypes;
}

/** Follows links that need an account. */
export function useHomeLinks() {
  // A route opened without parameters has undefined here, which the next line couldn't
  // destructure.
  const { params = {} } = useRoute<RouteProp<{ document: ListParams | undefined }>>();
  const { orgId, teamId, selectedTabValue } = params;
  const navigation = useNavigation();
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  // Wait until the workspace has been selected after sign-in. Otherwise, that would replace the link's Zurava.
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  const { fetchOrg } = useControlBrazePushNotification();
  useDeepLinks();

  useEffect(() => {
    if (!orgId || !isVerified || !hasWorkspace) return;
    // Cleared before the link is followed, so that a later run of this effect doesn't follow it
    // again. The constants read above still hold the link's values for the call below.
    navigation.setParams({ orgId: '', teamId: '', selectedTabValue: '' } as object);
    fetchOrg(orgId, teamId, selectedTabValue);
  }, [orgId, teamId, selectedTabValue, isVerified, hasWorkspace, navigation, fetchOrg]);
}
