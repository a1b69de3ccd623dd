import { call, spawn } from 'redux-saga/effects';
import { reportError } from '@/platform/reportError';

type Watcher = () => Generator;

function report(error: unknown) {
  console.log('root saga error => ❌', error);
  // The console says nothing in the running app.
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

/** Starts the features' watchers side by side; one that fails is started again. */
export const createRootSaga = (watchers: Watcher[]) =>
  function* rootSagas() {
    for (const watcher of watchers) yield spawn(keepRunning, watcher);
  };

/**
 * Keeps a worker's failure to itself. Thrown on, it would end the watcher and with it every other worker under it, and
 * triggers that come before the restart would be lost.
 */
export const safely = <Args extends unknown[]>(worker: (...args: Args) => Generator) =>
  function* safeWorker(...args: Args) {
    try {
      yield call(worker, ...args);
    } catch (error) {
      report(error);
    }
  };
