import type { Session } from '../account/Sessions';
import type { Person } from '../world/records';
import { Refusal, refuse } from '../world/refusal';
import type { AllParts, PartName, Parts } from './parts';

/**
 * One request, message or event, and on whose behalf it runs. Everybody gets the world; `Call<'live' | 'storage'>` names
 * what else of the service is used.
 */
export class Call<Name extends PartName = never> {
  constructor(
    readonly service: Parts<Name | 'world'>,
    /** Where the caller reaches this service; addresses in answers begin with it. */
    readonly origin: string,
    readonly session: Session | null,
    private readonly refusal: Refusal | null = null,
    /** Told apart only where the app asks whether its access token is still good. */
    readonly hasExpiredToken = false,
  ) {}

  get isRefused() {
    return this.refusal !== null;
  }

  get world() {
    return this.service.world;
  }

  /** The signed-in person, or null for somebody who follows a link without an account. */
  get visitor(): Person | null {
    if (this.refusal) throw this.refusal;
    return this.world.people.get(this.session?.personId ?? '') ?? null;
  }

  get person(): Person {
    return this.visitor ?? refuse('unauthorized');
  }

  /** For the log, which also wants to know about refused callers. */
  get email(): string | null {
    return this.world.people.get(this.session?.personId ?? '')?.email ?? null;
  }
}

const withoutBearer = (value: string | null | undefined) => (value ?? '').replace(/^Bearer ?/i, '').trim();

/** Reads who calls from headers, or from the parameters with which a socket was opened. */
export async function identifyCall(
  service: AllParts,
  origin: string,
  given: { authorization?: string | null; refreshToken?: string | null; xmb?: string | null },
): Promise<Call<PartName>> {
  const accessToken = withoutBearer(given.authorization);
  const refreshToken = withoutBearer(given.refreshToken);
  if (!accessToken && !refreshToken) return new Call(service, origin, null);
  try {
    const credentials = { accessToken, refreshToken, xmb: given.xmb ?? '' };
    const { session, isExpired } = await service.sessions.identify(credentials);
    return new Call(service, origin, session, null, isExpired);
  } catch (error) {
    if (error instanceof Refusal) return new Call(service, origin, null, error);
    throw error;
  }
}
