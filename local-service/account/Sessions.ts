import { randomBytes } from 'node:crypto';
import { compare } from 'bcryptjs';
import { Listeners } from '@/platform/basics/listeners';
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

/** Manages sessions at the identity provider (by cookie) and in the app (by tokens). */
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

  /** Subscribes to the end of sessions, so that their open connections can be closed. */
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

  /** Signs this browser out of the provider and ends the token's app session. The user's other sessions stay open. */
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

  /** Codes can be used once, and only with the redirect URI that they were issued for. */
  redeemCode(code: string, redirectUri: string | null | undefined): Person {
    const issued = this.codes.get(code);
    this.codes.delete(code);
    const person = this.database.people.get(issued?.personId ?? '');
    if (!issued || !person || issued.expiresAt < Date.now() || issued.redirectUri !== redirectUri) {
      return fail('token_invalid', 'This sign-in has expired. Please try again.');
    }
    return person;
  }

  /** Returns a single-use ticket, valid for 5 minutes, with which a link from a cloud drive signs the user in. */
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

  /** Throws if the account was deactivated since the user's sign-in code was issued. */
  open(person: Person): Tokens {
    if (person.deletedAt !== null) fail('user_not_found');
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
   * A refresh token can be renewed again for 10 seconds, in case the page was closed before the response arrived.
   * Requests and socket connections accept the old token for a minute.
   */
  renew(refreshToken: string): { session: Session; tokens: Omit<Tokens, 'idToken'> } {
    const known = this.refreshTokens.get(refreshToken);
    // Tells devices that missed the `deactivateAccount` event.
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
   * Accepts an expired access token if the refresh token is valid, because the app renews tokens only when it starts or
   * returns to the foreground.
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

  /** The app sends an empty value until it has computed the hash. Concurrent calls share one check: bcrypt is slow. */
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
