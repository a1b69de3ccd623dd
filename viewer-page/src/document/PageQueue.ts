/**
 * Whatever counts on the numbers of the pages, one after the other: their changes, marks that come in, files that are
 * written. Drawing goes by keys and never waits.
 */
export class PageQueue {
  private last: Promise<unknown> = Promise.resolve();

  run<T>(act: () => T | Promise<T>): Promise<T> {
    const running = this.last.then(act);
    this.last = running.catch(() => undefined);
    return running;
  }
}
