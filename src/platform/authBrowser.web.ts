import { type AuthBrowser, EndSessionError } from './authBrowser.types';
import { finishReturn, RETURN_PATH, requestCodeInPopup } from './signInPopup';

const MAX_ATTEMPTS = 3;
const RETRY_DELAY_MS = 700;
/** The user can do nothing else meanwhile. */
const ATTEMPT_TIMEOUT_MS = 9000;

/** A refused token names no session that is still open; only a provider in trouble leaves one behind. */
async function postEndSession(issuer: string, body: URLSearchParams) {
  const signal = AbortSignal.timeout(ATTEMPT_TIMEOUT_MS);
  const discovery = await fetch(`${issuer.replace(/\/$/, '')}/.well-known/openid-configuration`, { signal });
  const { end_session_endpoint: address } = await discovery.json();
  const { status } = await fetch(address, { method: 'POST', body, credentials: 'include', redirect: 'manual', signal });
  if (status >= 500) throw new Error(`The provider answered ${status}`);
}

export const authBrowser: AuthBrowser = {
  // A browser can't return to an address with the app's own scheme.
  returnAddresses: () => ({ login: `${location.origin}${RETURN_PATH}`, logout: `${location.origin}/logout` }),

  requestCode: ({ clientId, returnAddress, authorizationEndpoint }) =>
    requestCodeInPopup(authorizationEndpoint, { client_id: clientId, redirect_uri: returnAddress, scope: 'openid' }),

  // A request, not a popup: it also happens without a tap, and the token stays out of every address.
  async endSession({ issuer, clientId, idToken, returnAddress }) {
    const body = new URLSearchParams({
      client_id: clientId,
      id_token_hint: idToken,
      post_logout_redirect_uri: returnAddress,
    });
    for (let attempt = 1; ; attempt += 1) {
      try {
        return await postEndSession(issuer, body);
      } catch {
        if (attempt === MAX_ATTEMPTS) throw new EndSessionError('The provider did not end its session');
        await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      }
    }
  },

  finishReturn,
};
