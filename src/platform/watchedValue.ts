/*
 * Holds a value outside React and renders its components again when `set` replaces it.
 */
import { useSyncExternalStore } from 'react';
import { Listeners } from './listeners';

/** A value that components draw and others change. */
export class WatchedValue<Value> {
  private readonly watchers = new Listeners();

  constructor(private value: Value) {}

  readonly get = () => this.value;

  readonly set = (value: Value) => {
    // Stored before the watchers are told, because they read it through `get`.
    this.value = value;
    this.watchers.tell();
  };

  readonly watch = this.watchers.add;
}

export const useWatched = <Value>({ watch, get }: WatchedValue<Value>) => useSyncExternalStore(watch, get);
