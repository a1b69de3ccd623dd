import { isUserInNewAuthenTestingScope } from '@/state/authentication/newSignUpRule';
import type { UserData } from '@/state/records';

export type StackName = 'update' | 'signedOut' | 'signedIn' | 'onboarding';

interface Session {
  requiredUpdate?: boolean;
  accessToken: string;
  currentUser: Partial<UserData>;
}

export function chooseStack({ requiredUpdate, accessToken, currentUser }: Session): StackName {
  if (requiredUpdate) return 'update';
  if (!accessToken) return 'signedOut';
  // A stored token without user data belongs to a returning user, who has finished onboarding.
  return currentUser._id && isUserInNewAuthenTestingScope(currentUser) ? 'onboarding' : 'signedIn';
}
