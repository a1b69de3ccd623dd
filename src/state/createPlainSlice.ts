import { createAction, type PayloadActionCreator, type Reducer, type UnknownAction } from '@reduxjs/toolkit';

type Changes<State> = Record<string, (state: State, payload: never) => State>;

type PayloadOf<Change> = Change extends (...args: infer Args) => unknown
  ? Args extends [unknown, infer Payload]
    ? Payload
    : undefined
  : never;

type ActionsOf<AllChanges> = { [Name in keyof AllChanges]: PayloadActionCreator<PayloadOf<AllChanges[Name]>> };

/**
 * Creates a slice without Immer; its reducers return the next state. For slices with long lists: searching a list of
 * 5,000 documents in an Immer draft is many times slower, because the draft wraps every record that it visits.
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
