import { useContext } from 'react';
import { getAppVersion } from '@/platform/appVersion';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { useAppDispatch } from '@/state/storeHooks';
import { GlobalContext } from '@/ui/globalContext';

/** What people do with their own account, from whichever screen. */
export function useControlUserInfo() {
  const dispatch = useAppDispatch();
  const { setCurrentDocType, resetAnimationData } = useContext(GlobalContext);

  /** Leaves every service. Whoever signs in next starts on My Documents. */
  const handleSignOut = () => {
    setCurrentDocType(DocumentFilterTypes.MyDocument);
    resetAnimationData();
    dispatch(signOutAllServices({ logOutOrySession: true }));
  };

  return { version: getAppVersion(), handleSignOut };
}
