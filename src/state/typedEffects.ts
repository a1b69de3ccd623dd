import { call, type Effect, select } from 'redux-saga/effects';
import type { RootState } from './rootReducer';

// Effects lose the type of what they yield. Delegated to with `yield*`, these keep it.

// biome-ignore lint/suspicious/noExplicitAny: each effect of a worker is answered with another type
export type SagaGenerator<Result> = Generator<Effect, Result, any>;

export function* typedCall<Args extends unknown[], Result>(
  step: (...args: Args) => Promise<Result> | Result,
  ...args: Args
): SagaGenerator<Result> {
  return yield call(step, ...args);
}

export function* typedSelect<Result>(selector: (state: RootState) => Result): SagaGenerator<Result> {
  return yield select(selector);
}
