/*
 * Runs the saga decorators inside a real watcher, started by `startFeature`, and checks what is
 * left when a worker ends. Each test dispatches `ask`, whose payload carries the fake response and
 * the failure callback, so the test decides how the worker ends. `takeLatestInSession` supplies
 * the cancellations: a second `ask` or a sign-out stops the worker that is still running.
 */
import { createAction } from '@reduxjs/toolkit';
import { call } from 'redux-saga/effects';
import { ToastService } from '@/services/dialogs/toastService';
import { signOut } from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { typedCall } from '@/state/typedEffects';
import { flushPromises, startFeature } from '../../../jest/featureStore';
import { retryTemporaryFailures } from './runMutation';
import { withAppLoading, withErrorMessage, withFailureCallback } from './sagaDecorators';

const ask = createAction<{ answer: () => Promise<unknown>; fail?: () => void }>('ask');

const done = async () => {};
const never = () => new Promise(() => {});
const refuse = async () => {
  throw new Error('refused');
};

// The columns are the name, the response to the first request, the actions dispatched after it and
// the expected number of failure calls. The newer request has no `fail` of its own, so the one
// call counted there comes from the request it replaced.
it.each([
  ['a response', done, [], 0],
  ['an error', refuse, [], 1],
  ['a newer request', never, [ask({ answer: done })], 1],
  ['the end of the session', never, [signOut()], 1],
])('calls the failure callback unless the worker succeeds: %s', async (_end, answer, following, failures) => {
  function* hear({ payload }: ReturnType<typeof ask>) {
    yield call(payload.answer);
  }
  const store = await startFeature(function* watch() {
    // The callback decorator has to be the inner one. `withErrorMessage` catches the error, so
    // around it the callback would see a normal end, and the row with an error would count 0
    // calls.
    const worker = withFailureCallback(hear, ({ payload }) => payload.fail?.());
    yield takeLatestInSession(ask, withErrorMessage(worker, { displayAlert: false }));
  });
  const fail = jest.fn();
  for (const action of [ask({ answer, fail }), ...following]) store.dispatch(action);
  await flushPromises();
  expect(fail).toHaveBeenCalledTimes(failures);
});

it('hides the loading overlay after 30 seconds without a response', async () => {
  const attempt = jest.fn(never);
  const fail = jest.fn();
  const store = await startFeature(function* watch() {
    const worker = withFailureCallback(
      () => retryTemporaryFailures(() => typedCall(attempt)),
      () => fail(),
    );
    // `withAppLoading` sets the limit that ends the pending call at 29 + 1 seconds. The single
    // attempt expected below shows that this timeout isn't retried, although other lost responses
    // are.
    yield takeLatestInSession(ask, withAppLoading(withErrorMessage(worker)));
  });
  const toast = jest.spyOn(ToastService, 'error').mockImplementation();
  jest.useFakeTimers();
  store.dispatch(ask({ answer: never }));
  await jest.advanceTimersByTimeAsync(29_000);
  expect(store.getState().app.loading).toBe(true);
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(store.getState().app.loading).toBe(false);
  expect([attempt, fail, toast].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
});
