import type { Action } from '@reduxjs/toolkit';
import type { Task } from 'redux-saga';
import { all, call, cancel, put, takeEvery } from 'redux-saga/effects';
import type { SagaGenerator } from '@/state/typedEffects';

interface Change {
  match: (action: Action) => boolean;
}

/**
 * For sagas that load a list and return whether they have stored it. Changes that arrive while the request is pending
 * may be missing in the response, so they are dispatched again. They must be safe to apply twice.
 */
export const withReplayedChanges = <Args extends unknown[]>(
  changes: Change[],
  load: (...args: Args) => SagaGenerator<boolean>,
) =>
  function* replayingWorker(...args: Args) {
    const made: Action[] = [];
    const isChange = (action: Action) => changes.some(({ match }) => match(action));
    const gathering: Task = yield takeEvery(isChange, function gather(action: Action) {
      made.push(action);
    });
    try {
      const isStored: boolean = yield call(load, ...args);
      if (isStored) yield all(made.map((action) => put(action)));
    } finally {
      yield cancel(gathering);
    }
  };
