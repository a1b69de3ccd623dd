import type { Task } from 'redux-saga';
import { cancel, fork, take, takeEvery, takeLatest } from 'redux-saga/effects';
import { safely } from '../rootSaga';
import { untilSignOut } from './untilSignOut';

interface Trigger<Action> {
  type: string;
  match: (action: unknown) => action is Action;
}

/** Like `takeLatest`, but also cancels the saga on sign-out and survives its errors. */
export const takeLatestInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  worker: (action: Action) => Generator,
) => takeLatest<Action>(trigger.type, safely(untilSignOut(worker)));

/** Like `takeEvery`, but also cancels the sagas on sign-out and survives their errors. */
export const takeEveryInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  worker: (action: Action) => Generator,
) => takeEvery<Action>(trigger.type, safely(untilSignOut(worker)));

/**
 * Like `takeLatestInSession`, but only cancels an earlier saga for the same item. If `isRepeated` returns true, the new
 * trigger is ignored while the earlier saga is running.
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
