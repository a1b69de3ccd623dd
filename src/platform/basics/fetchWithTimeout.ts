/** In milliseconds. */
export const FETCH_TIMEOUT = 60000;

/** Thrown when the connection fails, since every platform has its own error message for that. */
export class ConnectionFailure extends Error {
  constructor() {
    super('Network request failed');
  }
}

/**
 * Hotspots and proxies may respond with a web page of their own and a successful status. That counts as no response.
 * `content` is the response's content type or text.
 */
export function rejectWebPage(content: unknown) {
  if (typeof content === 'string' && /^\s*(<|text\/html)/i.test(content)) throw new ConnectionFailure();
}

/** Thrown when a loading state has lasted too long for the user. The server may still process the request. */
export class WaitTimeoutError extends ConnectionFailure {}

/**
 * Fetches with a timeout that includes reading the response body. `read` must do nothing else, because any error that
 * it throws is reported as a `ConnectionFailure`.
 */
export async function fetchWithTimeout<Answer>(
  url: string,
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
    const response = await fetch(url, { ...options, signal: controller.signal });
    return await read(response);
  } catch (error) {
    throw options.signal?.aborted ? error : new ConnectionFailure();
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', cancel);
  }
}
