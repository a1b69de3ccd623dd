import { SignIn } from '@/session/SignIn';
import { getIsOpenSignInModal } from '@/state/app/appSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { DeepLinkEnum } from './deepLinks';
import { useDeepLinks } from './useDeepLinks';
import { useWaitingFile } from './useWaitingDocuments';

const acceptedTypes = [DeepLinkEnum.NAVIGATE];

/** The first screen of everybody who isn't signed in, from which links lead on that need no account. */
export function SignInScreen() {
  useDeepLinks(acceptedTypes);
  useWaitingFile(!useAppSelector(getIsOpenSignInModal));
  return <SignIn />;
}
