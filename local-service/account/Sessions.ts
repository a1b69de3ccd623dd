import { randomBytes } from 'node:crypto';
import { compare } from 'bcryptjs';
import { Listeners } from '@/platform/listeners';
import type { Database } from '../database/Database';
import { fail, ServiceError } from '../database/errors';
import type { Person } from '../database/records';
import type { Settings } from '../settings';
import type { SignedTokens } from './SignedTokens';

export type Session = { id: string; personId: string; xmbCheck?: { xmb: string; isRight: Promise<boolean> } };
export type Credentials = { accessToken: string; refreshToken: string; xmb: string };
export type Tokens = { accessToken: string; refreshToken: string; idToken: string };

const secret = () => randomBytes(24).toString('base64url');

const reuseGraceMs = 10_000;

/** Who is signed in: at the provider's pages (by cookie) and in the app (by tokens). */
export class Sessions {
  private readonly sessions = new Map<string, Session>();
  private readonly accessTokens = new Map<string, { sessionId: string; expiresAt: number }>();
  private readonly refreshTokens = new Map<string, { sessionId: string; personId: string; spentAt: number | null }>();
  private readonly codes = new Map<string, { personId: string; redirectUri: string; expiresAt: number }>();
  private readonly loginTickets = new Map<string, { personId: string; expiresAt: number }>();
  private readonly providerSessions = new Map<string, string>();
  private readonly endListeners = new Listeners<[Session]>();

  constructor(
    private readonly database: Database,
    private readonly settings: Settings,
    private readonly signedTokens: SignedTokens,
  ) {}

  /** Open connections must not outlive their session. */
  readonly onEnd = this.endListeners.add;

  openAtProvider(person: Person): string {
    const cookie = secret();
    this.providerSessions.set(cookie, person._id);
    return cookie;
  }

  personAtProvider(cookie: string | undefined): Person | undefined {
    const person = this.database.people.get(this.providerSessions.get(cookie ?? '') ?? '');
    return person?.deletedAt === null ? person : undefined;
  }

  /** Ends this browser's session with the provider and the app's that came from it, none of the person's others. */
  endAtProvider(idToken: string, cookie = '') {
    const content = this.signedTokens.read<{ sub: string; sid: string }>('identity', idToken);
    if (!content) return fail('invalid_input', 'The id token is not valid.');
    if (this.providerSessions.get(cookie) === content.sub) this.providerSessions.delete(cookie);
    const session = this.sessions.get(content.sid);
    if (session) this.end(session);
  }

  issueCode(person: Person, redirectUri: string): string {
    const code = secret();
    this.codes.set(code, { personId: person._id, redirectUri, expiresAt: Date.now() + 600_000 });
    return code;
  }

  /** A code works once, and only together with the return address that it was issued for. */
  redeemCode(code: string, redirectUri: string | null | undefined): Person {
    const issued = this.codes.get(code);
    this.codes.delete(code);
    const person = this.database.people.get(issued?.personId ?? '');
    if (!issued || !person || issued.expiresAt < Date.now() || issued.redirectUri !== redirectUri) {
      return fail('token_invalid', 'This sign-in has expired. Please try again.');
    }
    return person;
  }

  /** Lets a link from a cloud drive sign somebody in: once, and for a short while. */
  issueLoginTicket(person: Person): string {
    const id = secret();
    this.loginTickets.set(id, { personId: person._id, expiresAt: Date.now() + 300_000 });
    return id;
  }

  redeemLoginTicket(id: string): Person {
    const issued = this.loginTickets.get(id);
    this.loginTickets.delete(id);
    const person = this.database.people.get(issued?.personId ?? '');
    return issued && person && issued.expiresAt > Date.now() ? person : fail('not_found', 'This link has expired.');
  }

  open(person: Person): Tokens {
    const session: Session = { id: secret(), personId: person._id };
    this.sessions.set(session.id, session);
    return {
      accessToken: this.newAccessToken(session),
      refreshToken: this.newRefreshToken(session),
      idToken: this.signedTokens.sign('identity', {
        sub: person._id,
        sid: session.id,
        email: person.email,
        iat: Math.floor(Date.now() / 1000),
      }),
    };
  }

  newAccessToken(session: Session): string {
    const token = secret();
    this.accessTokens.set(token, {
      sessionId: session.id,
      expiresAt: Date.now() + this.settings.accessTokenLife * 1000,
    });
    return token;
  }

  /**
   * A refresh token renews once. It may do so again for a moment, since a page can be left before the answer comes;
   * connections opened with it just before may finish with it.
   */
  renew(refreshToken: string): { session: Session; tokens: Omit<Tokens, 'idToken'> } {
    const known = this.refreshTokens.get(refreshToken);
    // A device that wasn't told of the account's end learns of it here.
    if (this.database.people.get(known?.personId ?? '')?.deletedAt) return fail('user_not_found');
    const session = this.sessions.get(known?.sessionId ?? '');
    if (!known || !session || (known.spentAt ?? Date.now()) < Date.now() - reuseGraceMs) return fail('token_expired');
    known.spentAt ??= Date.now();
    return {
      session,
      tokens: { accessToken: this.newAccessToken(session), refreshToken: this.newRefreshToken(session) },
    };
  }

  byRefreshToken(token: string): Session | undefined {
    const known = this.refreshTokens.get(token);
    const isGood = known && (known.spentAt === null || known.spentAt > Date.now() - 60_000);
    return isGood ? this.sessions.get(known.sessionId) : undefined;
  }

  /**
   * The app renews tokens only when it starts or comes back to the foreground, so in between a good refresh token makes
   * up for an access token that has run out.
   */
  async identify({ accessToken, refreshToken, xmb }: Credentials): Promise<{ session: Session; isExpired: boolean }> {
    const known = this.accessTokens.get(accessToken);
    const session = this.sessions.get(known?.sessionId ?? '');
    if (!known || !session) throw new ServiceError('unauthorized');
    const isExpired = known.expiresAt < Date.now();
    if (isExpired && this.byRefreshToken(refreshToken) !== session) throw new ServiceError('token_expired');
    await this.checkXmb(session, xmb);
    return { session, isExpired };
  }

  /** An empty value is what the app sends until it has computed one. A check is dear: calls that come side by side share it. */
  async checkXmb(session: Session, xmb: string) {
    if (xmb === '') return;
    if (session.xmbCheck?.xmb !== xmb) {
      session.xmbCheck = { xmb, isRight: compare(session.personId + this.settings.clientWord, xmb) };
    }
    if (!(await session.xmbCheck.isRight)) throw new ServiceError('unauthorized');
  }

  end(session: Session) {
    if (!this.sessions.delete(session.id)) return;
    this.endListeners.emit(session);
  }

  endAllOf(personId: string) {
    for (const session of this.sessions.values()) if (session.personId === personId) this.end(session);
  }

  expireAccessTokensOf(personId: string) {
    for (const token of this.accessTokens.values()) {
      if (this.sessions.get(token.sessionId)?.personId === personId) token.expiresAt = 0;
    }
  }

  clear() {
    for (const session of this.sessions.values()) this.end(session);
    this.accessTokens.clear();
    this.refreshTokens.clear();
    this.codes.clear();
    this.loginTickets.clear();
    this.providerSessions.clear();
  }

  private newRefreshToken(session: Session): string {
    const token = secret();
    this.refreshTokens.set(token, { sessionId: session.id, personId: session.personId, spentAt: null });
    return token;
  }
}
