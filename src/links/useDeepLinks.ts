import { useContext, useEffect } from 'react';
import { getFetchTokenSuccessState } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { DeepLinkContext } from './DeepLinkProvider';

const NEEDS_ACCOUNT: RouteName[] = [
  RouteName.DOCUMENT,
  RouteName.NOTIFICATION,
  RouteName.DOCUMENT_LOADING,
  RouteName.HOME,
  RouteName.DOCUMENTS_TAB,
];

/** Gives the new screen time to settle. */
const DEEP_LINK_DELAY_MS = 100;

/** Follows pending links. Links that need an account wait for sign-in. Returns the link that waits. */
export function useDeepLinks() {
  const { deepLinksState, removeDeepLink } = useContext(DeepLinkContext);
  // Wait until the stored session has been verified, because it may have expired.
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const next = deepLinksState.findLast(({ id }) => isVerified || !NEEDS_ACCOUNT.includes(id));

  useEffect(() => {
    if (!next) return;
    const timer = setTimeout(() => {
      removeDeepLink(next);
      next.action();
    }, DEEP_LINK_DELAY_MS);
    return () => clearTimeout(timer);
  }, [next, removeDeepLink]);

  return next ? undefined : deepLinksState.at(-1);
}
