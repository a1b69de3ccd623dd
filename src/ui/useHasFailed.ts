import { useEffect, useState } from 'react';

/** A list that has just been chosen starts to load within this time. */
const FAILURE_DELAY_MS = 300;

/** For what stands in place of a list that neither has come nor is on its way: whether that is to be told. */
export function useHasFailed() {
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasFailed(true), FAILURE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasFailed;
}
