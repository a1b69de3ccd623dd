import { useCallback, useLayoutEffect, useRef } from 'react';

/** Returns a function that never changes but calls the latest callback, so that memoised children don't re-render. */
export function useStableCallback<Arguments extends unknown[], Result>(callback: (...args: Arguments) => Result) {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Arguments) => latest.current(...args), []);
}
