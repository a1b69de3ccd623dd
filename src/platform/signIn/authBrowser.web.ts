import { type AuthBrowser, EndSessionError } from './authBrowser.types';
import { finishReturn, RETURN_PATH, requestCodeInPopup } from './signInPopup';

const MAX_ATTEMPTS = 3;
const RETRY_DELAY_MS = 700;
/** Short, because the user can't do anything else meanwhile. */
const ATTEMPT_TIMEOUT_MS = 9000;

/** A rejected token counts as success, since it has no open session. Only server errors are worth a retry. */
async function postEndSession(issuer: string, body: URLSearchParams) {
  const signal = AbortSignal.timeout(ATTEMPT_TIMEOUT_MS);
  const discovery = await fetch(`${issuer.replace(/\/$/, '')}/.well-known/openid-configuration`, { signal });
  const { end_session_endpoint: url } = await discovery.json();
  const { status } = await fetch(url, { method: 'POST', body, credentials: 'include', redirect: 'manual', signal });
  if (status >= 500) throw new Error(`The provider answered ${status}`);
}

export const authBrowser: AuthBrowser = {
  // Browsers can't redirect to the app's URL scheme.
  returnUrls: () => ({ login: `${location.origin}${RETURN_PATH}`, logout: `${location.origin}/logout` }),

  requestCode: ({ clientId, returnUrl, authorizationEndpoint }) =>
    requestCodeInPopup(authorizationEndpoint, { client_id: clientId, redirect_uri: returnUrl, scope: 'openid' }),

  // Sent as a request: a popup would need a tap, and the token would appear in its URL.
  async endSession({ issuer, clientId, idToken, returnUrl }) {
    const body = new URLSearchParams({
      client_id: clientId,
      id_token_hint: idToken,
      post_logout_redirect_uri: returnUrl,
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
