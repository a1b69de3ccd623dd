import { dispatch } from '@/services/storeAccess';

export type FlagSetter = (isUp: boolean) => { type: string };

/** By flag, whatever still goes on under it. */
const activeTasks = new Map<FlagSetter, Set<object>>();

/**
 * Raises a flag, as that of the loading overlay, until the returned function is called. It falls when nothing is left
 * under it, so nobody sets it by hand: that would take away another one's cover.
 */
export function startLoading(setFlag: FlagSetter) {
  const own = {};
  const all = activeTasks.get(setFlag) ?? new Set();
  activeTasks.set(setFlag, all.add(own));
  dispatch(setFlag(true));
  return () => {
    if (all.delete(own) && all.size === 0) dispatch(setFlag(false));
  };
}

/** Raises a flag while the work goes on. */
export async function whileLoading<Value>(setFlag: FlagSetter, work: () => Promise<Value>) {
  const stopLoading = startLoading(setFlag);
  try {
    return await work();
  } finally {
    stopLoading();
  }
}

/** Lowers a flag whatever still goes on under it: somebody has left, for whom it was. */
export function stopAllLoading(setFlag: FlagSetter) {
  const all = activeTasks.get(setFlag);
  if (!all?.size) return;
  all.clear();
  dispatch(setFlag(false));
}
