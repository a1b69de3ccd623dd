import { call, type Effect, getContext, select, setContext } from 'redux-saga/effects';
import type { RootState } from './rootReducer';

// `yield` loses the result type of saga effects. Use these with `yield*` to keep it.

// biome-ignore lint/suspicious/noExplicitAny: every effect of a saga returns another type
export type SagaGenerator<Result> = Generator<Effect, Result, any>;

/** All later `typedCall`s of this saga and its children reject as soon as `timeout` does. */
export const limitCalls = (timeout: Promise<never>) => setContext({ timeout });

export function* typedCall<Args extends unknown[], Result>(
  step: (...args: Args) => Promise<Result> | Result,
  ...args: Args
): SagaGenerator<Result> {
  const timeout: Promise<never> | undefined = yield getContext('timeout');
  return yield call(() => (timeout ? Promise.race([timeout, step(...args)]) : step(...args)));
}

export function* typedSelect<Result>(selector: (state: RootState) => Result): SagaGenerator<Result> {
  return yield select(selector);
}
