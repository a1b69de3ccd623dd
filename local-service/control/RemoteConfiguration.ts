import { Listeners } from '@/platform/basics/listeners';

/** Simulates remote configuration, which the operator can change while apps are running. */
export class RemoteConfiguration {
  private values: Record<string, string> = {};
  private readonly listeners = new Listeners<[Record<string, string>]>();

  all() {
    return this.values;
  }

  /** Removes the key if there is no value. */
  set(key: string, value?: unknown) {
    const { [key]: _replaced, ...others } = this.values;
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    this.values = value === undefined || value === null ? others : { ...others, [key]: text };
    this.listeners.emit(this.values);
  }

  /** Calls the listener with all values, now and after every change. Returns the unsubscribe function. */
  listen(listener: (values: Record<string, string>) => void) {
    listener(this.values);
    return this.listeners.add(listener);
  }

  clear() {
    for (const key of Object.keys(this.values)) this.set(key);
  }
}
