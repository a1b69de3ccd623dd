import { call, spawn } from 'redux-saga/effects';
import { reportError } from '@/platform/telemetry/reportError';

type Watcher = () => Generator;

function report(error: unknown) {
  console.log('root saga error => ❌', error);
  // Also report it, because the console of a released app can't be read.
  reportError(error);
}

function* keepRunning(watcher: Watcher) {
  while (true) {
    try {
      yield call(watcher);
      return;
    } catch (error) {
      report(error);
    }
  }
}

/** Runs all watchers in parallel and restarts any that fails. */
export const createRootSaga = (watchers: Watcher[]) =>
  function* rootSagas() {
    for (const watcher of watchers) yield spawn(keepRunning, watcher);
  };

/**
 * Catches a saga's errors. Otherwise an error would end the watcher and cancel all its other sagas, and triggers would
 * be lost until it restarts.
 */
export const safely = <Args extends unknown[]>(worker: (...args: Args) => Generator) =>
  function* safeWorker(...args: Args) {
    try {
      yield call(worker, ...args);
    } catch (error) {
      report(error);
    }
  };
