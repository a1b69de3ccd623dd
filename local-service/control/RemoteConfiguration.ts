type Listener = (change: { key: string }) => void;

/** Texts by key that the operator can change while apps run. */
export class RemoteConfiguration {
  private values: Record<string, string> = {};
  private readonly listeners = new Set<Listener>();

  all() {
    return this.values;
  }

  /** Without a value the key is as if it had never been set. */
  set(key: string, value?: unknown) {
    const { [key]: _replaced, ...others } = this.values;
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    this.values = value === undefined || value === null ? others : { ...others, [key]: text };
    for (const listener of this.listeners) listener({ key });
  }

  listen(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  clear() {
    for (const key of Object.keys(this.values)) this.set(key);
  }
}
