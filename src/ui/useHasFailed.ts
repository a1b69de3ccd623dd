import { useEffect, useState } from 'react';

/** A newly selected list starts loading within this time. */
const FAILURE_DELAY_MS = 300;

/** For lists that are neither loaded nor loading. Returns true after a short delay: loading must have failed. */
export function useHasFailed() {
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasFailed(true), FAILURE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasFailed;
}
