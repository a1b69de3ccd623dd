import { call, race, take } from 'redux-saga/effects';
import { handleError } from '@/services/handleError';
import { setCurrentScreen, setLoadingApp } from '@/state/app/appSlice';
import type { RouteName } from '@/state/navigation/routeName';
import { limitCalls, type SagaGenerator } from '@/state/typedEffects';
import { type FlagSetter, startLoading, startWaiting } from './loading';

// Each makes another worker of a worker. Inside they `call` it: a worker that was given up would go on after a `yield*`
// into one whose last steps yield, and report a success.

type Saga<Args extends unknown[]> = (...args: Args) => Generator;

/** Raises a flag meanwhile. */
export const withLoading = <Args extends unknown[]>(setFlag: FlagSetter, worker: Saga<Args>) =>
  function* loadingSaga(...args: Args): SagaGenerator<unknown> {
    const stopLoading = startLoading(setFlag);
    try {
      return yield call(worker, ...args);
    } finally {
      stopLoading();
    }
  };

/** Covers the whole app meanwhile. Calls that keep the user waiting for too long fail, as if their response was lost. */
export const withAppLoading = <Args extends unknown[]>(worker: Saga<Args>) =>
  withLoading(setLoadingApp, function* awaitedSaga(...args: Args) {
    const { patience, stopWaiting } = startWaiting();
    yield limitCalls(patience);
    try {
      return yield call(worker, ...args);
    } finally {
      stopWaiting();
    }
  });

/**
 * For workers that somebody waits for: they hear of every end without an answer, be it a failure, a newer trigger or the
 * end of the session.
 */
export const withFailureCallback = <Args extends unknown[]>(worker: Saga<Args>, onFailure: (...args: Args) => void) =>
  function* callbackSaga(...args: Args) {
    let isAnswered = false;
    try {
      yield call(worker, ...args);
      isAnswered = true;
    } finally {
      if (!isAnswered) onFailure(...args);
    }
  };

/** Tells the user when it fails. */
export const withErrorMessage = <Args extends unknown[]>(
  worker: Saga<Args>,
  options?: Omit<Parameters<typeof handleError>[0], 'error'>,
) =>
  function* messageSaga(...args: Args) {
    try {
      yield call(worker, ...args);
    } catch (error) {
      handleError({ error, ...options });
    }
  };

/** Ends when the user leaves these screens: what comes later would stand on another one. */
export const whileOnScreens = <Args extends unknown[]>(screens: RouteName[], worker: Saga<Args>) => {
  const isLeft = (action: { type: string }) =>
    setCurrentScreen.match(action) && !(screens as string[]).includes(action.payload);
  return function* screenSaga(...args: Args) {
    yield race([call(worker, ...args), take(isLeft)]);
  };
};
