import { useEffect, useEffectEvent, useState } from 'react';
import { getState } from '@/services/storeAccess';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { useAppDispatch } from '@/state/storeHooks';

/**
 * Signs the user out so that another account can follow the link. `onSignedOut` is called when this screen has
 * unmounted: before that, the link would still be followed with the old account.
 */
export function useAccountSwitch(onSignedOut: () => void) {
  const dispatch = useAppDispatch();
  const [signOut] = useState({ isRequested: false });

  const finish = useEffectEvent(() => {
    if (signOut.isRequested && !getState().authentication.accessToken) onSignedOut();
  });
  useEffect(() => () => finish(), []);

  return () => {
    signOut.isRequested = true;
    dispatch(signOutAllServices({ logOutOrySession: true }));
  };
}
