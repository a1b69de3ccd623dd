/*
 * Opens the identity provider's pages in a browser session outside the app, either to get an
 * authorization code or to end the provider's session. Both ways pick the browser first and treat
 * any result but success as a failure: a plain error for the code, an `EndSessionError` for the
 * session.
 */
import { AuthRequest, fetchDiscoveryAsync } from 'expo-auth-session';
import { openAuthSessionAsync } from 'expo-web-browser';
import { type AuthBrowser, EndSessionError } from './authBrowser.types';
import { chooseBrowser } from './chooseBrowser';

export const authBrowser: AuthBrowser = {
  returnAddresses: (scheme) => ({ login: `${scheme}://login`, logout: `${scheme}://logout` }),

  async requestCode({ clientId, returnAddress, authorizationEndpoint }) {
    // The service redeems the code and takes no verifier, so PKCE stays off; the request's own random state is what
    // keeps a foreign code out.
    const request = new AuthRequest({ clientId, redirectUri: returnAddress, scopes: ['openid'], usePKCE: false });
    const result = await request.promptAsync({ authorizationEndpoint }, await chooseBrowser());
    // A successful return can still lack a code, so the code is checked as well.
    if (result.type !== 'success' || !result.params.code) throw new Error(`Authorization ended with ${result.type}`);
    return result.params.code;
  },

  async endSession({ issuer, clientId, idToken, returnAddress }) {
    // A failed discovery is treated like a provider without the endpoint, so the caller gets an
    // `EndSessionError` either way.
    const { endSessionEndpoint } = await fetchDiscoveryAsync(issuer).catch(() => ({ endSessionEndpoint: undefined }));
    if (!endSessionEndpoint) throw new EndSessionError('The provider names no end-session address');
    const query = new URLSearchParams({
      client_id: clientId,
      id_token_hint: idToken,
      post_logout_redirect_uri: returnAddress,
    });
    const address = `${endSessionEndpoint}?${query}`;
    const result = await openAuthSessionAsync(address, returnAddress, await chooseBrowser());
    if (result.type !== 'success') throw new EndSessionError('The page was closed', true);
  },

  // The session's answer comes back to the waiting call, so no window has to hand it over.
  finishReturn: () => false,
};
