import { createAction, type PayloadActionCreator, type Reducer, type UnknownAction } from '@reduxjs/toolkit';

type Changes<State> = Record<string, (state: State, payload: never) => State>;

type PayloadOf<Change> = Change extends (...args: infer Args) => unknown
  ? Args extends [unknown, infer Payload]
    ? Payload
    : undefined
  : never;

type ActionsOf<AllChanges> = { [Name in keyof AllChanges]: PayloadActionCreator<PayloadOf<AllChanges[Name]>> };

/**
 * A slice whose changes return the next state themselves. It is for long lists in which changes look for a record: a draft
 * wraps every record that is passed on the way, which takes 2 ms among 5,000 documents instead of a tenth. Whatever doesn't
 * search is as quick in a draft.
 */
export function createPlainSlice<State, AllChanges extends Changes<State>>(
  name: string,
  initialState: State,
  changes: AllChanges,
) {
  const changeOfType = new Map(Object.entries(changes).map(([key, change]) => [`${name}/${key}`, change]));
  const actions = Object.fromEntries(Object.keys(changes).map((key) => [key, createAction(`${name}/${key}`)]));

  const reducer: Reducer<State> = (state = initialState, action: UnknownAction) => {
    const change = changeOfType.get(action.type);
    return change ? change(state, action.payload as never) : state;
  };

  return { name, reducer, actions: actions as unknown as ActionsOf<AllChanges> };
}
