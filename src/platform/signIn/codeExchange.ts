/*
 * Runs the authorization-code flow for browsers: it opens the provider's page in a popup, waits
 * for the code and trades it at the token endpoint for tokens. The token request is a function of
 * its own, so that a refresh can post other fields and have the answer handled the same way.
 * Nothing is kept between calls; storing the tokens is up to the caller.
 */
import { utf8ToBytes } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { toBase64 } from '../basics/base64';
import { fetchWithTimeout } from '../basics/fetchWithTimeout';
import { RETURN_PATH, randomText, requestCodeInPopup } from './signInPopup';

interface Provider {
  clientId: string;
  scopes: string[];
  authorizationEndpoint: string;
  tokenEndpoint: string;
}

export interface TokenResponse {
  access_token: string;
  refresh_token?: string;
  expires_in: number;
  scope: string;
  /** The account's email address. Only the local stand-ins return it here. */
  email: string;
}

/**
 * PKCE expects the challenge in URL-safe Base64 without padding: a 32-byte hash gives 44
 * characters, and 43 without the final =.
 */
const toBase64Url = (bytes: Uint8Array) =>
  toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');

export const requestToken = (tokenEndpoint: string, fields: Record<string, string>) =>
  fetchWithTimeout(tokenEndpoint, { method: 'POST', body: new URLSearchParams(fields) }, async (response) => {
    // Parsed before the status is checked, because a refusal explains itself in the JSON body.
    const answer = await response.json();
    if (!response.ok) throw Object.assign(new Error(answer.error_description), { status: response.status });
    return answer as TokenResponse;
  });

/** Web only. Uses PKCE instead of a client secret, which a web page can't hide. */
export async function exchangeCode({ clientId, scopes, authorizationEndpoint, tokenEndpoint }: Provider) {
  const verifier = randomText();
  const app = { client_id: clientId, redirect_uri: `${location.origin}${RETURN_PATH}` };
  const code = await requestCodeInPopup(authorizationEndpoint, {
    ...app,
    scope: scopes.join(' '),
    code_challenge: toBase64Url(sha256(utf8ToBytes(verifier))),
    code_challenge_method: 'S256',
  });
  // The provider hashes this verifier and compares it with the challenge sent earlier, so both
  // must come from the same call.
  return requestToken(tokenEndpoint, { ...app, grant_type: 'authorization_code', code, code_verifier: verifier });
}
