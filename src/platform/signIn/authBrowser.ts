import { AuthRequest, type AuthSessionResult, fetchDiscoveryAsync } from 'expo-auth-session';
import { openAuthSessionAsync } from 'expo-web-browser';
import { Linking } from 'react-native';
import { type AuthBrowser, EndSessionError } from './authBrowser.types';
import { chooseBrowser } from './chooseBrowser';

const codeOf = (result: AuthSessionResult) => (result.type === 'success' ? result.params.code : undefined);

let stopListening = () => {};

/** Accepts a code that arrives after `requestCode` was rejected, because the provider's page may still be open. */
function listenForLateCode(request: AuthRequest, onLateCode: (code: string) => void) {
  const subscription = Linking.addEventListener('url', ({ url }) => {
    const code = url.startsWith(request.redirectUri) && codeOf(request.parseReturnUrl(url));
    if (!code) return;
    stopListening();
    onLateCode(code);
  });
  stopListening = () => subscription.remove();
}

export const authBrowser: AuthBrowser = {
  returnUrls: (scheme) => ({ login: `${scheme}://login`, logout: `${scheme}://logout` }),

  async requestCode({ clientId, returnUrl, authorizationEndpoint, onLateCode }) {
    stopListening();
    // No PKCE, because the service redeems the code without a verifier. The random `state` rejects codes from other
    // requests.
    const request = new AuthRequest({ clientId, redirectUri: returnUrl, scopes: ['openid'], usePKCE: false });
    const result = await request.promptAsync({ authorizationEndpoint }, await chooseBrowser());
    const code = codeOf(result);
    if (code) return code;
    // Android reports `dismiss` as soon as the user switches back to the app, even if the sign-in page stays open.
    if (result.type === 'dismiss') listenForLateCode(request, onLateCode);
    throw new Error(`Authorization ended with ${result.type}`);
  },

  async endSession({ issuer, clientId, idToken, returnUrl }) {
    const { endSessionEndpoint } = await fetchDiscoveryAsync(issuer).catch(() => ({ endSessionEndpoint: undefined }));
    if (!endSessionEndpoint) throw new EndSessionError('The provider names no end-session URL');
    const query = new URLSearchParams({
      client_id: clientId,
      id_token_hint: idToken,
      post_logout_redirect_uri: returnUrl,
    });
    const url = `${endSessionEndpoint}?${query}`;
    const result = await openAuthSessionAsync(url, returnUrl, await chooseBrowser());
    if (result.type !== 'success') throw new EndSessionError('The page was closed', true);
  },

  finishReturn: () => false,
};
