import { createHash, randomBytes } from 'node:crypto';

export type Provider = 'google' | 'dropbox';
/** Access that a user has granted to an app. With `isOffline`, the app also gets a refresh token. */
export type Grant = { provider: Provider; email: string; scope: string; clientId: string; isOffline: boolean };
type Code = { grant: Grant; redirectUri: string; challenge: string; expiresAt: number };
type Exchange = { provider: Provider; clientId: string; code: string; redirectUri: string; verifier: string };
type AccessToken = { grant: Grant; expiresAt: number };

const secret = () => randomBytes(18).toString('base64url');
const life: Record<Provider, number> = { google: 3600, dropbox: 14_400 };

/** Issues and checks the OAuth tokens of the simulated cloud drives. */
export class CloudAccounts {
  private readonly codes = new Map<string, Code>();
  private readonly accessTokens = new Map<string, AccessToken>();
  private readonly refreshTokens = new Map<string, Grant>();

  issueCode(grant: Grant, request: Pick<Code, 'redirectUri' | 'challenge'>): string {
    const code = secret();
    this.codes.set(code, { grant, ...request, expiresAt: Date.now() + 600_000 });
    return code;
  }

  /** Returns null if the code is used, expired, or was issued for another app or provider. */
  redeem({ provider, clientId, code, redirectUri, verifier }: Exchange): Grant | null {
    const issued = this.codes.get(code);
    this.codes.delete(code);
    if (!issued || issued.expiresAt < Date.now() || issued.redirectUri !== redirectUri) return null;
    const answer = createHash('sha256').update(verifier).digest('base64url');
    if (issued.challenge && issued.challenge !== answer) return null;
    const { grant } = issued;
    return grant.provider === provider && grant.clientId === clientId ? grant : null;
  }

  /** Includes a refresh token only if the user granted offline access. */
  tokensFor(grant: Grant) {
    if (!grant.isOffline) return this.accessTokenFor(grant);
    const refreshToken = secret();
    this.refreshTokens.set(refreshToken, grant);
    return { ...this.accessTokenFor(grant), refresh_token: refreshToken };
  }

  accessTokenFor(grant: Grant) {
    const token = secret();
    this.accessTokens.set(token, { grant, expiresAt: Date.now() + life[grant.provider] * 1000 });
    return {
      access_token: token,
      expires_in: life[grant.provider],
      token_type: 'Bearer',
      scope: grant.scope,
      email: grant.email,
    };
  }

  byRefreshToken(provider: Provider, clientId: string, token: string): Grant | null {
    const grant = this.refreshTokens.get(token);
    return grant?.provider === provider && grant.clientId === clientId ? grant : null;
  }

  /** Returns the grant of the request's bearer token, or null if the token is invalid or expired. */
  authorize(provider: Provider, authorization: string | null): Grant | null {
    const known = this.accessTokens.get((authorization ?? '').replace(/^Bearer /, ''));
    return known && known.grant.provider === provider && known.expiresAt > Date.now() ? known.grant : null;
  }

  revoke(token: string) {
    const grant = this.accessTokens.get(token)?.grant ?? this.refreshTokens.get(token);
    if (grant) this.end((each) => each === grant);
  }

  /** Expires the user's access tokens. If `isRevoked`, the refresh tokens stop working, too. */
  expire(provider: Provider, email: string, isRevoked: boolean) {
    const isMeant = (grant: Grant) => grant.provider === provider && grant.email === email;
    if (isRevoked) return this.end(isMeant);
    for (const token of this.accessTokens.values()) if (isMeant(token.grant)) token.expiresAt = 0;
  }

  private end(isMeant: (grant: Grant) => boolean) {
    for (const [token, { grant }] of this.accessTokens) if (isMeant(grant)) this.accessTokens.delete(token);
    for (const [token, grant] of this.refreshTokens) if (isMeant(grant)) this.refreshTokens.delete(token);
  }

  clear() {
    this.codes.clear();
    this.accessTokens.clear();
    this.refreshTokens.clear();
  }
}
