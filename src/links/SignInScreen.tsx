import { SignIn } from '@/session/SignIn';
import { DeepLinkEnum } from './deepLinks';
import { useDeepLinks } from './useDeepLinks';

const acceptedTypes = [DeepLinkEnum.NAVIGATE];

/** Start screen for signed-out users. It also follows links that need no account. */
export function SignInScreen() {
  useDeepLinks(acceptedTypes);
  return <SignIn />;
}
