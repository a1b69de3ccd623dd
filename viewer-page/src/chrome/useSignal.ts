import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { Signal } from '../Signal';

/** Re-renders the component whenever the value changes. */
export function useSignal<T>(signal: Signal<T>): T {
  const [, redraw] = useState({});
  const drawn = useRef(signal.value);
  drawn.current = signal.value;
  useLayoutEffect(() => {
    // The value may have changed between rendering and this effect.
    if (!Object.is(drawn.current, signal.value)) redraw({});
    return signal.watch(() => redraw({}));
  }, [signal]);
  return signal.value;
}
