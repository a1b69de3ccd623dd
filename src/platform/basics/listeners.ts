export class Listeners<Given extends unknown[] = [], Answer = void> {
  private readonly listeners = new Set<(...given: Given) => Answer>();

  /** Returns the unsubscribe function. */
  readonly add = (listener: (...given: Given) => Answer) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Calls all listeners and returns their results. A listener that is added meanwhile only gets the next event. */
  readonly emit = (...given: Given) => [...this.listeners].map((listener) => listener(...given));
}
