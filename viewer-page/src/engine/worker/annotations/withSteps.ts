export interface ReversibleStep {
  apply(): void | Promise<void>;
  /** Also called if `apply` has thrown, so it must cope with a step that is half done. */
  undo(): void;
}

/** Applies the steps in order, runs `act` and undoes them in reverse order, whatever fails on the way. */
export async function withSteps<T>([step, ...rest]: ReversibleStep[], act: () => T | Promise<T>): Promise<T> {
  if (!step) return act();
  try {
    await step.apply();
    return await withSteps(rest, act);
  } finally {
    step.undo();
  }
}
