import type { Session } from '../account/Sessions';
import { fail, ServiceError } from '../database/errors';
import type { Person } from '../database/records';
import type { AllServices, ServiceName, Services } from './services';

/**
 * One request, message or event, and on whose behalf it runs. Everybody gets the world; `Call<'live' | 'storage'>` names
 * what else of the service is used.
 */
export class RequestContext<Name extends ServiceName = never> {
  constructor(
    readonly service: Services<Name | 'database'>,
    /** Where the caller reaches this service; addresses in answers begin with it. */
    readonly origin: string,
    readonly session: Session | null,
    private readonly authError: ServiceError | null = null,
    /** Told apart only where the app asks whether its access token is still good. */
    readonly hasExpiredToken = false,
  ) {}

  get isRejected() {
    return this.authError !== null;
  }

  get database() {
    return this.service.database;
  }

  /** The signed-in person, or null for somebody who follows a link without an account. */
  get visitor(): Person | null {
    if (this.authError) throw this.authError;
    return this.database.people.get(this.session?.personId ?? '') ?? null;
  }

  get person(): Person {
    return this.visitor ?? fail('unauthorized');
  }

  /** For the log, which also wants to know about refused callers. */
  get email(): string | null {
    return this.database.people.get(this.session?.personId ?? '')?.email ?? null;
  }
}

const withoutBearer = (value: string | null | undefined) => (value ?? '').replace(/^Bearer ?/i, '').trim();

/** Reads who calls from headers, or from the parameters with which a socket was opened. */
export async function authenticate(
  service: AllServices,
  origin: string,
  given: { authorization?: string | null; refreshToken?: string | null; xmb?: string | null },
): Promise<RequestContext<ServiceName>> {
  const accessToken = withoutBearer(given.authorization);
  const refreshToken = withoutBearer(given.refreshToken);
  if (!accessToken && !refreshToken) return new RequestContext(service, origin, null);
  try {
    const credentials = { accessToken, refreshToken, xmb: given.xmb ?? '' };
    const { session, isExpired } = await service.sessions.identify(credentials);
    return new RequestContext(service, origin, session, null, isExpired);
  } catch (error) {
    if (error instanceof ServiceError) return new RequestContext(service, origin, null, error);
    throw error;
  }
}
