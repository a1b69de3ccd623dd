import { useContext, useEffect } from 'react';
import { getFetchTokenSuccessState } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { DeepLinkContext } from './DeepLinkProvider';
import type { DeepLinkEnum } from './deepLinks';

const NEEDS_ACCOUNT: RouteName[] = [
  RouteName.DOCUMENT,
  RouteName.NOTIFICATION,
  RouteName.DOCUMENT_LOADING,
  RouteName.HOME,
  RouteName.DOCUMENTS_TAB,
];

/** Lets the screen that has just shown come to rest. */
const DEEP_LINK_DELAY_MS = 100;

const none: DeepLinkEnum[] = [];

/**
 * For screens from which links lead on: the waiting one runs there if its kind is accepted, and once somebody is signed in
 * if its target needs an account.
 */
export function useDeepLinks(acceptedTypes = none) {
  const { deepLinksState, addDeepLink, removeDeepLink } = useContext(DeepLinkContext);
  // A stored session may turn out to have ended: the link then waits for the next one.
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const next = deepLinksState.findLast(
    ({ id, type }) => acceptedTypes.includes(type) && (isVerified || !NEEDS_ACCOUNT.includes(id)),
  );

  useEffect(() => {
    if (!next) return;
    const timer = setTimeout(() => {
      removeDeepLink(next);
      next.action();
    }, DEEP_LINK_DELAY_MS);
    return () => clearTimeout(timer);
  }, [next, removeDeepLink]);

  return { addDeepLink };
}
