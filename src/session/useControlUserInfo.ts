import { useContext } from 'react';
import { getAppVersion } from '@/platform/appVersion';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';

/** What people do with their own account, from whichever screen. */
export function useControlUserInfo() {
  const dispatch = useAppDispatch();
  const { resetAnimationData } = useContext(StaticContext);

  /** Leaves every service. Whoever signs in next starts on My Documents. */
  const handleSignOut = () => {
    dispatch(setTab(DocumentFilterTypes.MyDocument));
    resetAnimationData();
    dispatch(signOutAllServices({ logOutOrySession: true }));
  };

  return { version: getAppVersion(), handleSignOut };
}
