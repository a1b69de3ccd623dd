import { useEffect, useState } from 'react';

/** A newly selected list starts loading within this time. */
const FAILURE_DELAY_MS = 300;

/**
 * For placeholders of a list that is neither loaded nor loading. Returns true after a short delay, once that means that
 * loading has failed.
 */
export function useHasFailed() {
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasFailed(true), FAILURE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasFailed;
}
