import { type AuthBrowser, EndSessionError } from './authBrowser.types';

const MESSAGE = 'tavix-sign-in-return';
const POPUP = { width: 480, height: 680 };

const RETURN_PATH = '/login';

const randomState = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join('');

const openPopup = (address: string) => {
  const left = Math.max(0, window.screenX + (window.outerWidth - POPUP.width) / 2);
  const top = Math.max(0, window.screenY + (window.outerHeight - POPUP.height) / 2);
  return window.open(address, '_blank', `popup,width=${POPUP.width},height=${POPUP.height},left=${left},top=${top}`);
};

/** The provider's own pages can't be read, so whatever can be is on the way back. */
function readReturn(popup: Window) {
  try {
    return popup.location.pathname === RETURN_PATH ? popup.location.search : undefined;
  } catch {
    return undefined;
  }
}

/** Resolves to the query with which the provider sent the popup back, or to nothing when it was closed before. */
const waitForReturn = (popup: Window) =>
  new Promise<string | undefined>((resolve) => {
    const finish = (query?: string) => {
      clearInterval(watch);
      window.removeEventListener('message', receive);
      popup.close();
      resolve(query);
    };
    // Looked for here, the return needn't wait until the popup has loaded the app's bundle; its message serves
    // browsers that let a covered page sleep.
    const receive = ({ source, origin, data }: MessageEvent) => {
      if (source === popup && origin === location.origin && data?.type === MESSAGE) finish(data.query);
    };
    let wasClosed = false;
    const watch = setInterval(() => {
      const query = readReturn(popup);
      // One round more after closing: the message may still be on its way.
      if (query !== undefined || wasClosed) finish(query);
      wasClosed = popup.closed;
    }, 100);
    window.addEventListener('message', receive);
  });

const ATTEMPTS = 3;
const PAUSE = 700;

/** A refused token names no session that is still open; only a provider in trouble leaves one behind. */
async function postEndSession(issuer: string, body: URLSearchParams) {
  const discovery = await fetch(`${issuer.replace(/\/$/, '')}/.well-known/openid-configuration`);
  const { end_session_endpoint: address } = await discovery.json();
  const { status } = await fetch(address, { method: 'POST', body, credentials: 'include', redirect: 'manual' });
  if (status >= 500) throw new Error(`The provider answered ${status}`);
}

export const authBrowser: AuthBrowser = {
  // A browser can't return to an address with the app's own scheme.
  returnAddresses: () => ({ login: `${location.origin}${RETURN_PATH}`, logout: `${location.origin}/logout` }),

  async requestCode({ clientId, returnAddress, authorizationEndpoint }) {
    const state = randomState();
    const query = new URLSearchParams({
      client_id: clientId,
      redirect_uri: returnAddress,
      response_type: 'code',
      scope: 'openid',
      state,
    });
    const popup = openPopup(`${authorizationEndpoint}?${query}`);
    if (!popup) throw new Error('The browser blocked the sign-in page');
    const answer = new URLSearchParams(await waitForReturn(popup));
    const code = answer.get('code');
    if (!code || answer.get('state') !== state) throw new Error('The sign-in page returned no code for this request');
    return code;
  },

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
        if (attempt === ATTEMPTS) throw new EndSessionError('The provider did not end its session');
        await new Promise((resolve) => setTimeout(resolve, PAUSE));
      }
    }
  },

  finishReturn() {
    if (location.pathname !== RETURN_PATH || !window.opener) return false;
    window.opener.postMessage({ type: MESSAGE, query: location.search }, location.origin);
    window.close();
    return true;
  },
};
