import { createSelectorCreator, lruMemoize } from 'reselect';
import { deepEqual } from './deepEqual';
import type { RootState } from './rootReducer';

/** Creates selectors that return the same object as long as their inputs are deeply equal. */
export const createDeepEqualSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { maxSize: 1, equalityCheck: deepEqual },
  argsMemoize: lruMemoize,
  argsMemoizeOptions: { maxSize: 1 },
  // Most selectors return their input unchanged, which the development checks would report as a mistake.
  devModeChecks: { identityFunctionCheck: 'never', inputStabilityCheck: 'never' },
});

export const createFieldSelector = <Value>(read: (state: RootState) => Value) =>
  createDeepEqualSelector([read], (value) => value);
