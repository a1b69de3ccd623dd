import { createHash, randomBytes } from 'node:crypto';

export type Provider = 'google' | 'dropbox';
/** What somebody allowed, to which app, and whether that app may renew it by itself. */
export type Grant = { provider: Provider; email: string; scope: string; clientId: string; isOffline: boolean };
type Code = { grant: Grant; redirectUri: string; challenge: string; expiresAt: number };
type Exchange = { provider: Provider; clientId: string; code: string; redirectUri: string; verifier: string };
type AccessToken = { grant: Grant; expiresAt: number };

const secret = () => randomBytes(18).toString('base64url');
const life: Record<Provider, number> = { google: 3600, dropbox: 14_400 };

/** What somebody allowed the app to do with an account at a cloud drive. */
export class CloudAccounts {
  private readonly codes = new Map<string, Code>();
  private readonly accessTokens = new Map<string, AccessToken>();
  private readonly refreshTokens = new Map<string, Grant>();

  issueCode(grant: Grant, request: Pick<Code, 'redirectUri' | 'challenge'>): string {
    const code = secret();
    this.codes.set(code, { grant, ...request, expiresAt: Date.now() + 600_000 });
    return code;
  }

  /** Nothing for a code that was used, is old, or comes from elsewhere than the app and provider that it was made for. */
  redeem({ provider, clientId, code, redirectUri, verifier }: Exchange): Grant | null {
    const issued = this.codes.get(code);
    this.codes.delete(code);
    if (!issued || issued.expiresAt < Date.now() || issued.redirectUri !== redirectUri) return null;
    const answer = createHash('sha256').update(verifier).digest('base64url');
    if (issued.challenge && issued.challenge !== answer) return null;
    const { grant } = issued;
    return grant.provider === provider && grant.clientId === clientId ? grant : null;
  }

  /** Without offline access an app gets nothing to renew its token with. */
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

  /** The grant behind a request's "Bearer" header, while its token is good. */
  authorize(provider: Provider, authorization: string | null): Grant | null {
    const known = this.accessTokens.get((authorization ?? '').replace(/^Bearer /, ''));
    return known && known.grant.provider === provider && known.expiresAt > Date.now() ? known.grant : null;
  }

  revoke(token: string) {
    const grant = this.accessTokens.get(token)?.grant ?? this.refreshTokens.get(token);
    if (grant) this.end((each) => each === grant);
  }

  /** Expired tokens can be renewed; after a revocation only a new sign-in helps. */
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
