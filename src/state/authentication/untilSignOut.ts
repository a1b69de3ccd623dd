import { call, race, take } from 'redux-saga/effects';
import { signOut } from './authenticationSlice';

/** Cancels a saga on sign-out, so that a late response can't reach the next user. */
export const untilSignOut = <Args extends unknown[]>(worker: (...args: Args) => Generator) =>
  function* sessionWorker(...args: Args) {
    yield race([call(worker, ...args), take(signOut.type)]);
  };
