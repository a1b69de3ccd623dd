/** Those who hear of something until they end it. */
export class Listeners<Given extends unknown[] = []> {
  private readonly listeners = new Set<(...given: Given) => void>();

  /** Returns what ends the listening. */
  readonly add = (listener: (...given: Given) => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Whoever joins because of the news hears only the next. */
  readonly tell = (...given: Given) => {
    for (const listener of [...this.listeners]) listener(...given);
  };
}
