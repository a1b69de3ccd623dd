import { RejectedError } from '../requests/rejection';
import { STATUS_CODE } from './errorTables';

interface Failure {
  /** Errors collected by the GraphQL client. Other libraries use the same field for strings. */
  errors?: readonly { extensions?: { statusCode?: number } }[];
  response?: { status?: number };
}

/**
 * Returns the status with which a request was rejected, whatever the response's body says, or 0 if no response arrived.
 * A successful status with an unreadable body, as from a hotspot's sign-in page, counts as no response.
 */
export function responseStatusOf(error: unknown) {
  const { errors, response } = (error ?? {}) as Failure;
  if (error instanceof RejectedError) return STATUS_CODE.BAD_REQUEST;
  if (Array.isArray(errors)) return errors[0]?.extensions?.statusCode || STATUS_CODE.BAD_REQUEST;
  const status = response?.status ?? 0;
  return status >= STATUS_CODE.BAD_REQUEST ? status : 0;
}
