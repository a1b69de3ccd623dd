import { useSyncExternalStore } from 'react';
import { Listeners } from './listeners';

/** A value outside the store that components can subscribe to with `useObservable`. */
export class ObservableValue<Value> {
  private readonly watchers = new Listeners();

  constructor(private value: Value) {}

  readonly get = () => this.value;

  readonly set = (value: Value) => {
    this.value = value;
    this.watchers.emit();
  };

  readonly watch = this.watchers.add;
}

export const useObservable = <Value>({ watch, get }: ObservableValue<Value>) => useSyncExternalStore(watch, get);
