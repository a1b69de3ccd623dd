import type { Page } from '@playwright/test';
import { hashSync } from 'bcryptjs';
import { print } from 'graphql';
import { DEVELOPMENT_STORAGE_KEY } from '../src/platform/settings/secrets.types';
import { createSealedValues } from '../src/platform/storage/sealedValues';
import { SIGN_IN_BY_TAVIX } from '../src/session/authenticationGraphql';
import type { AuthenticationState } from '../src/state/authentication/authenticationState';

/** Must be a URL that the identity provider accepts. It is never opened. */
const redirectUri = 'tavix://login';

/** Signs in with plain requests. The browser's cookies also keep the user signed in to the identity provider. */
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
    // A low cost factor saves time. The app itself uses a higher one.
    xmb: hashSync(`${user._id}tavix-mobile`, 4),
    isSuccess: true,
    isSignedIn: true,
  };
}

/** Stores a session where the app looks for it when it starts. Takes effect when the next page loads. */
export async function saveSession(page: Page, email: string) {
  const key = 'persist:authentication';
  // In the browser, the app stores its data separately for Android and iOS.
  const stores = ['mmkv-storage', 'mmkv-storage.ios'];
  const session = Object.entries(await requestSession(page, email));
  const saved = JSON.stringify(Object.fromEntries(session.map(([name, value]) => [name, JSON.stringify(value)])));
  return page.addInitScript(
    ({ names, value }) => {
      if (window === window.top) for (const name of names) localStorage.setItem(name, value);
    },
    {
      names: stores.map((store) => `${store}/${key}`),
      value: createSealedValues(DEVELOPMENT_STORAGE_KEY).seal(key, saved),
    },
  );
}
