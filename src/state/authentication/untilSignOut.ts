import { call, race, take } from 'redux-saga/effects';
import { signOut } from './authenticationSlice';

/** Ends a worker when the session does: an answer that comes later belongs to somebody who has left. */
export const untilSignOut = <Args extends unknown[]>(worker: (...args: Args) => Generator) =>
  function* sessionWorker(...args: Args) {
    yield race([call(worker, ...args), take(signOut.type)]);
  };
