import { createHash, randomBytes } from 'node:crypto';

export type Provider = 'google' | 'dropbox';
export type Grant = { provider: Provider; email: string; scope: string };
type Code = Grant & { redirectUri: string; challenge: string; expiresAt: number };
type CodeRequest = Pick<Code, 'redirectUri' | 'challenge'>;
type AccessToken = { grant: Grant; expiresAt: number };

const secret = () => randomBytes(18).toString('base64url');
const life: Record<Provider, number> = { google: 3600, dropbox: 14_400 };

/** What somebody allowed the app to do with an account at a cloud drive. */
export class CloudAccounts {
  private readonly codes = new Map<string, Code>();
  private readonly accessTokens = new Map<string, AccessToken>();
  private readonly refreshTokens = new Map<string, Grant>();

  issueCode(grant: Grant, request: CodeRequest): string {
    const code = secret();
    this.codes.set(code, { ...grant, ...request, expiresAt: Date.now() + 600_000 });
    return code;
  }

  /** Nothing for a code that was used, is old, or comes from elsewhere than the app that asked for it. */
  redeem(code: string, redirectUri: string, verifier: string): Grant | null {
    const issued = this.codes.get(code);
    this.codes.delete(code);
    if (!issued || issued.expiresAt < Date.now() || issued.redirectUri !== redirectUri) return null;
    const answer = createHash('sha256').update(verifier).digest('base64url');
    if (issued.challenge && issued.challenge !== answer) return null;
    const { provider, email, scope } = issued;
    return { provider, email, scope };
  }

  tokensFor(grant: Grant) {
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

  byRefreshToken = (token: string) => this.refreshTokens.get(token);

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
