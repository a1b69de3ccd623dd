/** Work that a busy screen can wait for; done at the latest after this time. */
const MAX_DELAY_MS = 500;

/** Runs when animations and touches leave room. The returned function cancels it. */
export function afterInteractions(work: () => void): () => void {
  if (typeof requestIdleCallback === 'function') {
    const handle = requestIdleCallback(work, { timeout: MAX_DELAY_MS });
    return () => cancelIdleCallback(handle);
  }
  const timer = setTimeout(work);
  return () => clearTimeout(timer);
}
