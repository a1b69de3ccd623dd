/*
 * Signs in through the popup flow and converts the answer to the shared token type, with an empty
 * string for a missing refresh token.
 */
import { exchangeCode } from './codeExchange';
import type { SignInWithCode } from './codeSignIn.types';

export const signInWithCode: SignInWithCode = async ({ clientId, scopes, authorizationEndpoint, tokenEndpoint }) => {
  const tokens = await exchangeCode({ clientId, scopes, authorizationEndpoint, tokenEndpoint });
  return { accessToken: tokens.access_token, refreshToken: tokens.refresh_token ?? '' };
};
