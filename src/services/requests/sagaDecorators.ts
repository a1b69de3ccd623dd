import { call, race, take } from 'redux-saga/effects';
import { handleError } from '@/services/errors/handleError';
import { setCurrentScreen, setLoadingApp } from '@/state/app/appSlice';
import type { RouteName } from '@/state/navigation/routeName';
import { limitCalls, type SagaGenerator } from '@/state/typedEffects';
import { type FlagSetter, startLoading, startWaiting } from './loading';

// Decorators for sagas. They use `call` instead of `yield*`: if a saga is cancelled and yields in its `finally` block,
// the decorator would otherwise continue and report success.

type Saga<Args extends unknown[]> = (...args: Args) => Generator;

/** Sets a loading flag while the saga is running. */
export const withLoading = <Args extends unknown[]>(setFlag: FlagSetter, worker: Saga<Args>) =>
  function* loadingSaga(...args: Args): SagaGenerator<unknown> {
    const stopLoading = startLoading(setFlag);
    try {
      return yield call(worker, ...args);
    } finally {
      stopLoading();
    }
  };

/** Shows the loading overlay while the saga is running. Calls that take too long fail as if their response was lost. */
export const withAppLoading = <Args extends unknown[]>(worker: Saga<Args>) =>
  withLoading(setLoadingApp, function* awaitedSaga(...args: Args) {
    const { timeout, stopWaiting } = startWaiting();
    yield limitCalls(timeout);
    try {
      return yield call(worker, ...args);
    } finally {
      stopWaiting();
    }
  });

/** Calls `onFailure` whenever the saga doesn't finish: after an error, or if a newer trigger or sign-out cancels it. */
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

/** Cancels the saga when the user leaves these screens, so that its result doesn't appear on another one. */
export const whileOnScreens = <Args extends unknown[]>(screens: RouteName[], worker: Saga<Args>) => {
  const isLeft = (action: { type: string }) =>
    setCurrentScreen.match(action) && !(screens as string[]).includes(action.payload);
  return function* screenSaga(...args: Args) {
    yield race([call(worker, ...args), take(isLeft)]);
  };
};
