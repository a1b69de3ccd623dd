import { useEffect, useEffectEvent, useState } from 'react';
import { getState } from '@/services/storeAccess';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { useAppDispatch } from '@/state/storeHooks';

/**
 * Signs the person out so that another one can follow the link. The sign-out takes the screen away, and only then
 * `onSignedOut` runs: before that, the link would still be followed under the old account.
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
