import { SignIn } from '@/session/SignIn';
import { useDeepLinks } from './useDeepLinks';

/** Start screen for signed-out users. It also follows links that need no account. */
export function SignInScreen() {
  useDeepLinks();
  return <SignIn />;
}
