/*
 * Starts the list, detail and change sagas side by side; as attached forks, an uncaught error in
 * one cancels the others.
 */
import { fork } from 'redux-saga/effects';
import { documentChangeSagas } from './documentChangeSaga';
import { documentDetailSagas } from './documentDetailSaga';
import { documentListSagas } from './documentListSaga';

export function* documentsSagas() {
  yield fork(documentListSagas);
  yield fork(documentDetailSagas);
  yield fork(documentChangeSagas);
}
