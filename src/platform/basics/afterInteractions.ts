/** Runs the work after this time even if the app is still busy. */
const MAX_DELAY_MS = 500;

/** Runs `work` once animations and touches have finished. Returns a function that cancels it. */
export function afterInteractions(work: () => void): () => void {
  if (typeof requestIdleCallback === 'function') {
    const handle = requestIdleCallback(work, { timeout: MAX_DELAY_MS });
    return () => cancelIdleCallback(handle);
  }
  const timer = setTimeout(work);
  return () => clearTimeout(timer);
}
