/*
 * Holds one value and tells its watchers when it is replaced.
 */
import { Listeners } from '@/platform/basics/listeners';

/** An observable value. */
export class Signal<T> {
  private readonly watchers = new Listeners<[T]>();

  constructor(private current: T) {}

  get value(): T {
    return this.current;
  }

  set value(next: T) {
    // Changing an object in place and setting it again notifies nobody.
    if (Object.is(next, this.current)) return;
    this.current = next;
    this.watchers.emit(next);
  }

  readonly watch = this.watchers.add;
}
