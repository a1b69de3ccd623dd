const MESSAGE = 'tavix-sign-in-return';
const POPUP = { width: 480, height: 680 };

export const RETURN_PATH = '/login';

export const randomText = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(32)), (byte) => byte.toString(16).padStart(2, '0')).join('');

let opened: Window | null = null;

const openPopup = (address: string) => {
  // Left open by a second tap, the first one would still let somebody in later.
  opened?.close();
  const left = Math.max(0, window.screenX + (window.outerWidth - POPUP.width) / 2);
  const top = Math.max(0, window.screenY + (window.outerHeight - POPUP.height) / 2);
  opened = window.open(address, '_blank', `popup,width=${POPUP.width},height=${POPUP.height},left=${left},top=${top}`);
  return opened;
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

/** For the `.web` twins only: an authorization page in a window of its own. Resolves to the code that it gives. */
export async function requestCodeInPopup(authorizationEndpoint: string, question: Record<string, string>) {
  const state = randomText();
  const address = new URL(authorizationEndpoint, location.origin);
  for (const [name, value] of Object.entries({ ...question, response_type: 'code', state })) {
    address.searchParams.set(name, value);
  }
  const popup = openPopup(address.href);
  if (!popup) throw new Error('The browser blocked the sign-in page');
  const answer = new URLSearchParams(await waitForReturn(popup));
  const code = answer.get('code');
  if (!code || answer.get('state') !== state) throw new Error('The sign-in page returned no code for this request');
  return code;
}

/** True in a window that is only the provider's way back: it hands the answer over and must start no app. */
export function finishReturn() {
  if (location.pathname !== RETURN_PATH || !window.opener) return false;
  window.opener.postMessage({ type: MESSAGE, query: location.search }, location.origin);
  window.close();
  return true;
}
