import { PatienceExceeded } from '@/platform/fetchWithTimeout';
import { handleError } from '@/services/handleError';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';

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

const MAX_WAIT_MS = 30_000;

/** `patience` rejects when nobody should have to wait any longer. */
export function startWaiting() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const patience = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new PatienceExceeded()), MAX_WAIT_MS);
  });
  patience.catch(() => {});
  return { patience, stopWaiting: () => clearTimeout(timer) };
}

/** Covers the whole app while the work goes on, but not for longer than the user can be expected to wait. */
export function whileAppLoading<Value>(work: () => Promise<Value>) {
  const { patience, stopWaiting } = startWaiting();
  return whileLoading(setLoadingApp, async () => {
    try {
      return await Promise.race([patience, work()]);
    } catch (error) {
      if (error instanceof PatienceExceeded) handleError({ error });
      throw error;
    } finally {
      stopWaiting();
    }
  });
}

/** Lowers a flag whatever still goes on under it: somebody has left, for whom it was. */
export function stopAllLoading(setFlag: FlagSetter) {
  const all = activeTasks.get(setFlag);
  if (!all?.size) return;
  all.clear();
  dispatch(setFlag(false));
}
