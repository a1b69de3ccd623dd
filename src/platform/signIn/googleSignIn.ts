import { GoogleSignin, type User } from '@react-native-google-signin/google-signin';
import { readSecret } from '../settings/secrets';
import { reportError } from '../telemetry/reportError';
import type { GoogleAccount, GoogleSignIn } from './googleSignIn.types';

const asAccount = ({ user, scopes }: User): GoogleAccount => ({ email: user.email, scopes });

interface NativeFailure {
  userInfo?: { OIDOAuthErrorResponseErrorKey?: { error_description?: string } };
}

/** On iOS, Google's error message is nested deep in the native error. */
function withReason(error: unknown) {
  const reason = (error as NativeFailure).userInfo?.OIDOAuthErrorResponseErrorKey?.error_description;
  return reason ? new Error(reason) : error;
}

export const googleSignIn: GoogleSignIn = {
  // iOS needs a client ID of its own. Without one, the SDK reads it from Firebase's configuration file.
  configure: (configuration) =>
    GoogleSignin.configure({ ...configuration, iosClientId: readSecret('IOS_GOOGLE_APP_CLIENT_ID') || undefined }),
  hasPreviousSignIn: () => GoogleSignin.hasPreviousSignIn(),
  async signIn() {
    const { type } = await GoogleSignin.signIn().catch((error) => {
      // Callers only learn that it failed. Without this report, nobody would notice that Google doesn't know the key
      // with which the store has signed the app.
      reportError(error);
      throw error;
    });
    if (type !== 'success') throw new Error(`Google sign-in ended with ${type}`);
  },
  async signInSilently() {
    const response = await GoogleSignin.signInSilently().catch((error) => {
      throw withReason(error);
    });
    if (response.type !== 'success') throw new Error(`Silent Google sign-in ended with ${response.type}`);
    return asAccount(response.data);
  },
  getCurrentUser: () => {
    const user = GoogleSignin.getCurrentUser();
    return user ? asAccount(user) : undefined;
  },
  getTokens: () => GoogleSignin.getTokens(),
  async addScopes(scopes) {
    const answer = await GoogleSignin.addScopes({ scopes });
    if (answer?.type !== 'success') throw new Error(`Google's permission ended with ${answer?.type}`);
  },
  clearCachedAccessToken: async (accessToken) => void (await GoogleSignin.clearCachedAccessToken(accessToken)),
  revokeAccess: async () => void (await GoogleSignin.revokeAccess()),
  signOut: async () => void (await GoogleSignin.signOut()),
};
