/*
 * Gives a component the app version and a sign-out handler. The handler first resets the home tab
 * and the animation data held in the static context, and then dispatches the sign-out.
 */
import { useContext } from 'react';
import { getAppVersion } from '@/platform/settings/appVersion';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';

export function useControlUserInfo() {
  const dispatch = useAppDispatch();
  const { resetAnimationData } = useContext(StaticContext);

  /** Signs out everywhere. Home is reset to My Documents for the next user. */
  const handleSignOut = () => {
    dispatch(setTab(DocumentFilterTypes.MyDocument));
    resetAnimationData();
    // The handler doesn't wait for the sign-out. It returns once the action is dispatched.
    dispatch(signOutAllServices({ logOutOrySession: true }));
  };

  return { version: getAppVersion(), handleSignOut };
}
