/*
 * Holds a value outside React and redraws the components that use it. `set` stores the value
 * before it tells the watchers, so they already read the new one.
 */
import { useSyncExternalStore } from 'react';

/** A value that components draw and others change. */
export class WatchedValue<Value> {
  private readonly watchers = new Set<() => void>();

  constructor(private value: Value) {}

  /**
   * An arrow function, like the others, because `useWatched` detaches them from the object.
   */
  readonly get = () => this.value;

  readonly set = (value: Value) => {
    this.value = value;
    for (const tell of this.watchers) tell();
  };

  readonly watch = (watcher: () => void) => {
    this.watchers.add(watcher);
    return () => {
      this.watchers.delete(watcher);
    };
  };
}

export const useWatched = <Value>({ watch, get }: WatchedValue<Value>) => useSyncExternalStore(watch, get);
