import { useCallback, useLayoutEffect, useRef } from 'react';

/** Stays the same function while its body sees the newest values: memoised children don't redraw because of it. */
export function useStableCallback<Arguments extends unknown[], Result>(callback: (...args: Arguments) => Result) {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Arguments) => latest.current(...args), []);
}
