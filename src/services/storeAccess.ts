import type { Action } from '@reduxjs/toolkit';
import type { RootState } from '@/state/rootReducer';

interface StoreAccess {
  getState(): RootState;
  dispatch(action: Action): unknown;
}

let access: StoreAccess | undefined;

function connected() {
  if (!access) throw new Error('The store has not been handed to the services yet');
  return access;
}

/** Called once at app start. Services can't import the store, because it imports modules that depend on them. */
export function setStoreAccess(store: StoreAccess) {
  access = store;
}

export const getState = () => connected().getState();
export const dispatch = (action: Action) => connected().dispatch(action);

/** Dispatches a trigger and resolves or rejects when its saga calls back. */
export const dispatchAndWait = <Answer>(
  makeTrigger: (resolve: (answer: Answer) => void, reject: (reason?: unknown) => void) => Action,
) =>
  new Promise<Answer>((resolve, reject) => {
    dispatch(makeTrigger(resolve, reject));
  });

export const isSignedIn = () => Boolean(getState().authentication.accessToken);
