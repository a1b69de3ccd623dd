/** Those who hear of something until they end it. */
export class Listeners<Given extends unknown[] = [], Answer = void> {
  private readonly listeners = new Set<(...given: Given) => Answer>();

  /** Returns what ends the listening. */
  readonly add = (listener: (...given: Given) => Answer) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Returns what each has answered. Whoever joins because of the news hears only the next. */
  readonly emit = (...given: Given) => [...this.listeners].map((listener) => listener(...given));
}
