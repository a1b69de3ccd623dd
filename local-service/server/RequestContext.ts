import type { Session } from '../account/Sessions';
import { fail, ServiceError } from '../database/errors';
import type { Person } from '../database/records';
import type { AllServices, ServiceName, Services } from './services';

/**
 * Context of a request or socket event, with the user who sent it. `Name` lists the services that a function needs
 * besides the database.
 */
export class RequestContext<Name extends ServiceName = never> {
  constructor(
    readonly service: Services<Name | 'database'>,
    /** Base URL under which the client reaches this service. URLs in responses start with it. */
    readonly origin: string,
    readonly session: Session | null,
    private readonly authError: ServiceError | null = null,
    /** Only `verifyToken` reports an expired access token. Other requests accept it if the refresh token is valid. */
    readonly hasExpiredToken = false,
  ) {}

  get isRejected() {
    return this.authError !== null;
  }

  get database() {
    return this.service.database;
  }

  /** The signed-in user, or null for guests who have followed a link. Throws if the credentials were rejected. */
  get visitor(): Person | null {
    if (this.authError) throw this.authError;
    return this.database.people.get(this.session?.personId ?? '') ?? null;
  }

  get person(): Person {
    return this.visitor ?? fail('unauthorized');
  }

  /** For the log. Unlike `person`, never throws. */
  get email(): string | null {
    return this.database.people.get(this.session?.personId ?? '')?.email ?? null;
  }
}

const withoutBearer = (value: string | null | undefined) => (value ?? '').replace(/^Bearer ?/i, '').trim();

/**
 * Identifies the user by the request's headers or the socket's connection parameters. Doesn't throw: an error is thrown
 * once the user is accessed.
 */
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
