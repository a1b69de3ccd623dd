/**
 * Runs tasks one at a time, in the order of the calls. If a task fails, only its own caller gets the error, and the
 * next task still runs.
 */
export class SerialQueue {
  constructor(private last: Promise<unknown> = Promise.resolve()) {}

  readonly run = <Value>(work: () => Value | Promise<Value>): Promise<Value> => {
    const done = this.last.then(work);
    // Resolves without the task's result: it may be a whole file, and would stay in memory until the next task.
    const end = () => {};
    this.last = done.then(end, end);
    return done;
  };
}
