/*
 * Runs the authorization-code flow on phones. The provider's page opens in a browser, and the code
 * it returns is exchanged for tokens together with the verifier that the same request object
 * generated.
 */
import { AuthRequest, exchangeCodeAsync } from 'expo-auth-session';
import { chooseBrowser } from './chooseBrowser';
import type { SignInWithCode } from './codeSignIn.types';

export const signInWithCode: SignInWithCode = async (configuration) => {
  const { clientId, clientSecret, redirectUrl: redirectUri, scopes, tokenEndpoint } = configuration;
  // `AuthRequest` builds the query itself, so parameters already in the URL are passed as `extraParams`.
  const [authorizationEndpoint, query] = configuration.authorizationEndpoint.split('?');
  // For a query of access_type=offline, this gives { access_type: 'offline' }. Without a query, it
  // gives an empty object.
  const extraParams = Object.fromEntries(new URLSearchParams(query));
  const request = new AuthRequest({ clientId, redirectUri, scopes, extraParams });
  const result = await request.promptAsync({ authorizationEndpoint }, await chooseBrowser());
  if (result.type !== 'success' || !result.params.code) throw new Error(`Authorization ended with ${result.type}`);
  // If the provider sends no refresh token, the result holds an empty string instead.
  const { accessToken, refreshToken = '' } = await exchangeCodeAsync(
    {
      clientId,
      clientSecret,
      redirectUri,
      code: result.params.code,
      extraParams: { code_verifier: request.codeVerifier ?? '' },
    },
    { tokenEndpoint },
  );
  return { accessToken, refreshToken };
};
