/** The longest that any request may take, in milliseconds. */
export const FETCH_TIMEOUT = 60000;

/** Phones and browsers word a lost connection each in its own way; callers recognise this one. */
export class ConnectionFailure extends Error {
  constructor() {
    super('Network request failed');
  }
}

/** The user has waited long enough. The request may still be answered. */
export class PatienceExceeded extends ConnectionFailure {}

/**
 * A fetch that ends: its answer must be read whole within the limit, so the reading happens here too. `read` only reads:
 * every failure in here counts as one of the connection.
 */
export async function fetchWithTimeout<Answer>(
  address: string,
  options: RequestInit,
  read: (response: Response) => Promise<Answer>,
  limit = FETCH_TIMEOUT,
) {
  const controller = new AbortController();
  const cancel = () => controller.abort();
  const timer = setTimeout(cancel, limit);
  options.signal?.addEventListener('abort', cancel);
  if (options.signal?.aborted) cancel();
  try {
    const response = await fetch(address, { ...options, signal: controller.signal });
    return await read(response);
  } catch (error) {
    throw options.signal?.aborted ? error : new ConnectionFailure();
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', cancel);
  }
}
