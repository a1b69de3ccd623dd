import { createSelectorCreator, lruMemoize } from 'reselect';
import { deepEqual } from './deepEqual';
import type { RootState } from './rootReducer';

/** Selectors whose result keeps its identity as long as what they read stays equal in content. */
export const createDeepEqualSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { maxSize: 1, equalityCheck: deepEqual },
  argsMemoize: lruMemoize,
  argsMemoizeOptions: { maxSize: 1 },
  // Most selectors hand on what they read, which the checks take for a mistake.
  devModeChecks: { identityFunctionCheck: 'never', inputStabilityCheck: 'never' },
});

export const createFieldSelector = <Value>(read: (state: RootState) => Value) =>
  createDeepEqualSelector([read], (value) => value);
