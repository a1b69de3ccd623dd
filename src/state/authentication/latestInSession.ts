import { takeLatest } from 'redux-saga/effects';
import { safely } from '../rootWorker';
import { untilSignOut } from './untilSignOut';

interface Trigger<Action> {
  type: string;
  match: (action: unknown) => action is Action;
}

/** Binds a trigger to its worker. The next trigger and the end of the session give up a running one. */
export const latestInSession = <Action extends { type: string }>(
  trigger: Trigger<Action>,
  worker: (action: Action) => Generator,
) => takeLatest<Action>(trigger.type, safely(untilSignOut(worker)));
