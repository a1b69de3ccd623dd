/*
 * Offers the Google sign-in interface in browsers, with the account kept as a single entry in the
 * key-value store. Signing in and adding scopes both run the popup flow and overwrite that entry,
 * while callers that need a valid token go through a refresh if it has expired. The configuration
 * lives in a module variable, so configure must be called before any of these.
 */
import { cloudHosts } from '../settings/configuration';
import { keyValueStore } from '../storage/keyValueStore';
import { exchangeCode, requestToken, type TokenResponse } from './codeExchange';
import type { GoogleAccount, GoogleConfiguration, GoogleSignIn } from './googleSignIn.types';

/** Data that the native library stores itself on phones. */
interface SavedAccount extends GoogleAccount {
  accessToken: string;
  /**
   * In milliseconds since the epoch. 0 marks the token as expired.
   */
  expiresAt: number;
  refreshToken: string;
}

const KEY = 'tavix:google-account';
const authority = `${cloudHosts.google}/oauth2`;

let configuration: GoogleConfiguration = { webClientId: '', scopes: [], offlineAccess: false };

/**
 * A missing entry is parsed as null, which the last operator turns into undefined.
 */
const read = (): SavedAccount | undefined => JSON.parse(keyValueStore.getString(KEY) ?? 'null') ?? undefined;

/**
 * An answer to a refresh may lack a new refresh token. The second parameter then carries the old
 * one over, since overwriting it would end the session at the next expiry. The lifetime comes in
 * seconds: 3600 sets the expiry 3,600,000 ms ahead.
 */
function save({ access_token, refresh_token, expires_in, scope, email }: TokenResponse, refreshToken = '') {
  const account: SavedAccount = {
    email,
    scopes: scope.split(' '),
    accessToken: access_token,
    expiresAt: Date.now() + expires_in * 1000,
    refreshToken: refresh_token ?? refreshToken,
  };
  keyValueStore.set(KEY, JSON.stringify(account));
  return account;
}

async function ask(scopes: string[]) {
  const { webClientId: clientId, offlineAccess } = configuration;
  const authorizationEndpoint = `${authority}/authorize${offlineAccess ? '?access_type=offline' : ''}`;
  save(await exchangeCode({ clientId, scopes, authorizationEndpoint, tokenEndpoint: `${authority}/token` }));
}

/** Returns the account, with its access token refreshed if it has expired. */
async function readFresh(): Promise<SavedAccount> {
  const account = read();
  if (!account) throw new Error('Nobody is signed in');
  if (account.expiresAt > Date.now()) return account;
  const { refreshToken } = account;
  const fields = { client_id: configuration.webClientId, grant_type: 'refresh_token', refresh_token: refreshToken };
  return save(await requestToken(`${authority}/token`, fields), refreshToken);
}

export const googleSignIn: GoogleSignIn = {
  configure(given) {
    configuration = given;
  },
  hasPreviousSignIn: () => Boolean(read()),
  signIn: () => ask(configuration.scopes),
  signInSilently: readFresh,
  getCurrentUser: read,
  getTokens: async () => ({ accessToken: (await readFresh()).accessToken, idToken: '' }),
  // Requests the saved scopes together with the new ones, because the answer replaces the saved
  // account. The set removes duplicates: a and b saved, plus b and c, requests a, b and c.
  addScopes: (scopes) => ask([...new Set([...(read()?.scopes ?? []), ...scopes])]),
  async clearCachedAccessToken(accessToken) {
    const account = read();
    // Expires the entry only if it still holds this token, so a newer one stays in use. The
    // refresh token is kept for the next read.
    if (account?.accessToken === accessToken) keyValueStore.set(KEY, JSON.stringify({ ...account, expiresAt: 0 }));
  },
  async revokeAccess() {
    const token = read()?.accessToken;
    if (token) await fetch(`${authority}/revoke`, { method: 'POST', body: new URLSearchParams({ token }) });
  },
  async signOut() {
    keyValueStore.delete(KEY);
  },
};
