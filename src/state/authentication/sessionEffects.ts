import type { Task } from 'redux-saga';
import { cancel, fork, take, takeEvery, takeLatest } from 'redux-saga/effects';
import { safely } from '../rootSaga';
import { untilSignOut } from './untilSignOut';

interface Trigger<Action> {
  type: string;
  match: (action: unknown) => action is Action;
}

/** Binds a trigger to its worker. The next trigger and the end of the session give up a running one. */
export const takeLatestInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  worker: (action: Action) => Generator,
) => takeLatest<Action>(trigger.type, safely(untilSignOut(worker)));

/** Binds a trigger to a worker that runs for every one of them: nothing but the end of the session gives it up. */
export const takeEveryInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  worker: (action: Action) => Generator,
) => takeEvery<Action>(trigger.type, safely(untilSignOut(worker)));

/**
 * The same for each item by itself: work on one thing must not give up, or leave undone, work on another. A trigger that
 * only repeats what is already under way is ignored.
 */
export const takeLatestPerItemInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  itemOf: (action: Action) => string | undefined,
  worker: (action: Action) => Generator,
  isRepeated: (earlier: Action, action: Action) => boolean = () => false,
) =>
  fork(function* watchItems() {
    const newest = new Map<string | undefined, { action: Action; task: Task }>();
    while (true) {
      const action: Action = yield take(trigger.type);
      const item = itemOf(action);
      const earlier = newest.get(item);
      if (earlier?.task.isRunning() && isRepeated(earlier.action, action)) continue;
      if (earlier) yield cancel(earlier.task);
      const task: Task = yield fork(safely(untilSignOut(worker)), action);
      newest.set(item, { action, task });
    }
  });
