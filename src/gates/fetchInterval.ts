/** Minimum time between requests for the remote configuration. Earlier ones return the cached values. */
export const FETCH_INTERVAL_MS = 60_000;
