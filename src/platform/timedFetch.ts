/** The longest that any request may take, in milliseconds. */
export const FETCH_TIMEOUT = 60000;

/** Browsers word a lost connection each in its own way; callers recognise this one. */
const networkFailure = () => new Error('Network request failed');

/** A fetch that ends: its answer must be read whole within the limit, so the reading happens here too. */
export async function timedFetch<Answer>(
  address: string,
  options: RequestInit,
  read: (response: Response) => Promise<Answer>,
  limit = FETCH_TIMEOUT,
) {
  const controller = new AbortController();
  const cancel = () => controller.abort();
  const timer = setTimeout(cancel, limit);
  options.signal?.addEventListener('abort', cancel);
  if (options.signal?.aborted) {
    cancel();
  }
  try {
    const response = await fetch(address, { ...options, signal: controller.signal });
    return await read(response);
  } catch (error) {
    if (options.signal?.aborted) {
      throw error;
    }
    throw controller.signal.aborted || error instanceof TypeError ? networkFailure() : error;
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', cancel);
  }
}
