/** One work after the other, in the order of the calls. A failure reaches its own caller only, and the next one begins. */
export class SerialQueue {
  constructor(private last: Promise<unknown> = Promise.resolve()) {}

  readonly run = <Value>(work: () => Value | Promise<Value>): Promise<Value> => {
    const done = this.last.then(work);
    // Without the value: a whole file may be one, and the next work may be long in coming.
    const end = () => {};
    this.last = done.then(end, end);
    return done;
  };
}
