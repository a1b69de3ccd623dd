const MESSAGE = 'tavix-sign-in-return';
const POPUP = { width: 480, height: 680 };

export const RETURN_PATH = '/login';

export const randomText = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(32)), (byte) => byte.toString(16).padStart(2, '0')).join('');

let opened: Window | null = null;

const openPopup = (url: string) => {
  // Close the popup of an earlier tap: otherwise, someone could still sign in there later.
  opened?.close();
  const left = Math.max(0, window.screenX + (window.outerWidth - POPUP.width) / 2);
  const top = Math.max(0, window.screenY + (window.outerHeight - POPUP.height) / 2);
  opened = window.open(url, '_blank', `popup,width=${POPUP.width},height=${POPUP.height},left=${left},top=${top}`);
  return opened;
};

/** Returns the query of the redirect. While the popup shows the provider's pages, its location can't be read. */
function readReturn(popup: Window) {
  try {
    return popup.location.pathname === RETURN_PATH ? popup.location.search : undefined;
  } catch {
    return undefined;
  }
}

/** Resolves to the query of the provider's redirect, or to undefined if the popup was closed before. */
const waitForReturn = (popup: Window) =>
  new Promise<string | undefined>((resolve) => {
    const finish = (query?: string) => {
      clearInterval(watch);
      window.removeEventListener('message', receive);
      popup.close();
      resolve(query);
    };
    // The popup's location is polled, which is faster than waiting until it has loaded the app's bundle and sent its
    // message. The message is for browsers that throttle timers of pages in the background.
    const receive = ({ source, origin, data }: MessageEvent) => {
      if (source === popup && origin === location.origin && data?.type === MESSAGE) finish(data.query);
    };
    let wasClosed = false;
    const watch = setInterval(() => {
      const query = readReturn(popup);
      // Wait for one more interval after the popup has closed, since its message may still arrive.
      if (query !== undefined || wasClosed) finish(query);
      wasClosed = popup.closed;
    }, 100);
    window.addEventListener('message', receive);
  });

/** Web only. Opens an authorization page in a popup and resolves to the authorization code. */
export async function requestCodeInPopup(authorizationEndpoint: string, question: Record<string, string>) {
  const state = randomText();
  const url = new URL(authorizationEndpoint, location.origin);
  for (const [name, value] of Object.entries({ ...question, response_type: 'code', state })) {
    url.searchParams.set(name, value);
  }
  const popup = openPopup(url.href);
  if (!popup) throw new Error('The browser blocked the sign-in page');
  const answer = new URLSearchParams(await waitForReturn(popup));
  const code = answer.get('code');
  if (!code || answer.get('state') !== state) throw new Error('The sign-in page returned no code for this request');
  return code;
}

/**
 * Returns true in a popup that the provider has redirected back. It only passes on the response; don't start the app.
 */
export function finishReturn() {
  if (location.pathname !== RETURN_PATH || !window.opener) return false;
  window.opener.postMessage({ type: MESSAGE, query: location.search }, location.origin);
  window.close();
  return true;
}
