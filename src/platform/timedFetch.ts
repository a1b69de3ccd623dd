/** The longest that any request may take, in milliseconds. */
export const FETCH_TIMEOUT = 60000;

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
    return await read(await fetch(address, { ...options, signal: controller.signal }));
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', cancel);
  }
}
