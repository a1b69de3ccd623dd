import { SignIn } from '@/session/SignIn';
import { getIsOpenSignInModal } from '@/state/app/appSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { DeepLinkEnum } from './deepLinks';
import { useDeepLinks } from './useDeepLinks';
import { useOpenPendingFile } from './useOpenPendingFile';

const acceptedTypes = [DeepLinkEnum.NAVIGATE];

/** The first screen of everybody who isn't signed in, from which links lead on that need no account. */
export function SignInScreen() {
  useDeepLinks(acceptedTypes);
  useOpenPendingFile(!useAppSelector(getIsOpenSignInModal));
  return <SignIn />;
}
