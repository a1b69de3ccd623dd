import type { Page } from '@playwright/test';
import { hashSync } from 'bcryptjs';
import { print } from 'graphql';
import { createSealedValues } from '../src/platform/sealedValues';
import { DEVELOPMENT_STORAGE_KEY } from '../src/platform/secrets.types';
import { SIGN_IN_BY_TAVIX } from '../src/session/authenticationOperations';
import type { AuthenticationState } from '../src/state/authentication/authenticationState';

/** Any address that the provider accepts: nobody is sent there. */
const redirectUri = 'tavix://login';

/** Has the service issue a session. The browser's cookies remember the person at the provider, as after its sign-in page. */
async function requestSession({ request }: Page, email: string): Promise<Partial<AuthenticationState>> {
  const form = { redirect_uri: redirectUri, email, password: 'tavix' };
  const provider = await request.post('/identity/authorize', { form, maxRedirects: 0 });
  const code = new URL(provider.headers().location).searchParams.get('code');
  const variables = { code, redirectUri, timezoneOffset: 0 };
  const response = await request.post('/graphql', { data: { query: print(SIGN_IN_BY_TAVIX), variables } });
  const { token, refreshToken, idToken, user } = (await response.json()).data.signinWithTavix;
  return {
    accessToken: token,
    refreshToken,
    idToken,
    currentUser: user,
    // The app would choose a higher cost, which the service pays again at its check.
    xmb: hashSync(`${user._id}tavix-mobile`, 4),
    isSuccess: true,
    isSignedIn: true,
  };
}

/** Puts a session where the app looks for a saved one when it starts, before the next page of the tab loads. */
export async function saveSession(page: Page, email: string) {
  const key = 'persist:authentication';
  const session = Object.entries(await requestSession(page, email));
  const saved = JSON.stringify(Object.fromEntries(session.map(([name, value]) => [name, JSON.stringify(value)])));
  return page.addInitScript(
    ([name, value]) => {
      if (window === window.top) localStorage.setItem(name, value);
    },
    [`mmkv-storage/${key}`, createSealedValues(DEVELOPMENT_STORAGE_KEY).seal(key, saved)],
  );
}
