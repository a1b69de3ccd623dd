import { SignIn } from '@/session/SignIn';
import { DeepLinkEnum } from './deepLinks';
import { useDeepLinks } from './useDeepLinks';

const acceptedTypes = [DeepLinkEnum.NAVIGATE];

/** The first screen of everybody who isn't signed in, from which links lead on that need no account. */
export function SignInScreen() {
  useDeepLinks(acceptedTypes);
  return <SignIn />;
}
