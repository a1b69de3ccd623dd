import type { Task } from 'redux-saga';
import { cancel, fork, take, takeEvery, takeLatest } from 'redux-saga/effects';
import { safely } from '../rootSaga';
import { type SagaGenerator, typedSelect } from '../typedEffects';
import { getFetchTokenSuccessState } from './authenticationSelectors';
import { authenticationSuccess } from './authenticationSlice';
import { untilSignOut } from './untilSignOut';

export interface Trigger<Action> {
  type: string;
  match: (action: unknown) => action is Action;
}

/** Waits until the service has confirmed the session. */
export function* waitForVerifiedSession(): SagaGenerator<void> {
  while (!(yield* typedSelect(getFetchTokenSuccessState))) yield take(authenticationSuccess.type);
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

type Comparison<Action> = (earlier: Action, action: Action) => boolean;

/**
 * Like `takeLatestInSession`, but only cancels an earlier saga for the same item. If `isRepeated` returns true, the new
 * trigger is ignored while the earlier saga is running. If `mustWaitFor` returns true, the earlier saga continues, and
 * the new one gets a promise that resolves when it ends.
 */
export const takeLatestPerItemInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  itemOf: (action: Action) => string | undefined,
  worker: (action: Action, earlier?: Promise<unknown>) => Generator,
  isRepeated: Comparison<Action> = () => false,
  mustWaitFor: Comparison<Action> = () => false,
) =>
  fork(function* watchItems() {
    const started = new Map<string | undefined, { action: Action; task: Task }[]>();
    while (true) {
      const action: Action = yield take(trigger.type);
      const item = itemOf(action);
      const running = (started.get(item) ?? []).filter(({ task }) => task.isRunning());
      if (running.some((earlier) => isRepeated(earlier.action, action))) continue;
      const kept = running.filter((earlier) => mustWaitFor(earlier.action, action));
      for (const earlier of running) if (!kept.includes(earlier)) yield cancel(earlier.task);
      const ends = kept.map(({ task }) => task.toPromise());
      const task: Task = yield fork(safely(untilSignOut(worker)), action, ends.length ? Promise.all(ends) : undefined);
      started.set(item, [...kept, { action, task }]);
    }
  });
