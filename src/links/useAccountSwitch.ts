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
  const [mark] = useState({ isSet: false });

  const finish = useEffectEvent(() => {
    if (mark.isSet && !getState().authentication.accessToken) onSignedOut();
  });
  useEffect(() => () => finish(), []);

  return () => {
    mark.isSet = true;
    dispatch(signOutAllServices({ logOutOrySession: true }));
  };
}
