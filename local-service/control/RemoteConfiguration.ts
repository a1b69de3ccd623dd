import { Listeners } from '@/platform/listeners';

/** Texts by key that the operator can change while apps run. */
export class RemoteConfiguration {
  private values: Record<string, string> = {};
  private readonly listeners = new Listeners<[{ key: string }]>();

  all() {
    return this.values;
  }

  /** Without a value the key is as if it had never been set. */
  set(key: string, value?: unknown) {
    const { [key]: _replaced, ...others } = this.values;
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    this.values = value === undefined || value === null ? others : { ...others, [key]: text };
    this.listeners.emit({ key });
  }

  readonly listen = this.listeners.add;

  clear() {
    for (const key of Object.keys(this.values)) this.set(key);
  }
}
