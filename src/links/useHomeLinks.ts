import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import {
  getFetchTokenSuccessState,
  getFinishedSetZurava,
  getIsWorkspaceReady,
} from '@/state/authentication/authenticationSelectors';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { useAppSelector } from '@/state/storeHooks';
import { DeepLinkEnum } from './deepLinks';
import { useControlBrazePushNotification } from './useControlBrazePushNotification';
import { useDeepLinks } from './useDeepLinks';
import { useOpenPendingTemplate } from './useOpenPendingTemplate';

interface ListParams {
  orgId?: string;
  teamId?: string;
  selectedTabValue?: DocumentFilterTypes;
}

const acceptedTypes = [DeepLinkEnum.NAVIGATE, DeepLinkEnum.REPLACE];

/** Follows links that need an account. */
export function useHomeLinks() {
  const { params = {} } = useRoute<RouteProp<{ document: ListParams | undefined }>>();
  const { orgId, teamId, selectedTabValue } = params;
  const navigation = useNavigation();
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  // Wait until the workspace has been selected after sign-in. Otherwise, that would replace the link's Zurava.
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  const { fetchOrg } = useControlBrazePushNotification();
  useDeepLinks(acceptedTypes);
  useOpenPendingTemplate(useAppSelector(getIsWorkspaceReady) && isVerified);

  useEffect(() => {
    if (!orgId || !isVerified || !hasWorkspace) return;
    navigation.setParams({ orgId: '', teamId: '', selectedTabValue: '' } as object);
    fetchOrg(orgId, teamId, selectedTabValue);
  }, [orgId, teamId, selectedTabValue, isVerified, hasWorkspace, navigation, fetchOrg]);
}
