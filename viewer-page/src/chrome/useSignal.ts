import { useEffect, useState } from 'preact/hooks';
import type { Signal } from '../Signal';

/** Draws the component again whenever the value changes. */
export function useSignal<T>(signal: Signal<T>): T {
  const [, redraw] = useState({});
  useEffect(() => signal.watch(() => redraw({})), [signal]);
  return signal.value;
}
