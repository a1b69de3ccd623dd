import { WaitTimeoutError } from '@/platform/basics/fetchWithTimeout';
import { ObservableValue } from '@/platform/basics/observableValue';
import { handleError } from '@/services/errors/handleError';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';

export type FlagSetter = (isUp: boolean) => { type: string };

/** Running tasks by loading flag. */
const activeTasks = new Map<FlagSetter, Set<object>>();

/**
 * Sets a loading flag until the returned function is called. The flag is only cleared when no task needs it any more,
 * so never set it directly.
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

/** Sets a loading flag while `work` is running. */
export async function whileLoading<Value>(setFlag: FlagSetter, work: () => Promise<Value>) {
  const stopLoading = startLoading(setFlag);
  try {
    return await work();
  } finally {
    stopLoading();
  }
}

const MAX_WAIT_MS = 30_000;

/** Starts a timeout for work that the user waits for. `timeout` rejects when it expires. */
export function startWaiting() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new WaitTimeoutError()), MAX_WAIT_MS);
  });
  timeout.catch(() => {});
  return { timeout, stopWaiting: () => clearTimeout(timer) };
}

/**
 * Shows the loading overlay while `work` is running, but no longer than `MAX_WAIT_MS`. Then the signal is aborted, so
 * that `work` shows no second error.
 */
export function whileAppLoading<Value>(work: (signal: AbortSignal) => Promise<Value>) {
  const { timeout, stopWaiting } = startWaiting();
  const waiting = new AbortController();
  return whileLoading(setLoadingApp, async () => {
    try {
      return await Promise.race([timeout, work(waiting.signal)]);
    } catch (error) {
      if (error instanceof WaitTimeoutError) handleError({ error });
      throw error;
    } finally {
      waiting.abort();
      stopWaiting();
    }
  });
}

/** Cancels what the user is waiting for. Undefined if that isn't possible. */
export const cancelWaiting = new ObservableValue<(() => void) | undefined>(undefined);

/**
 * Lets the user go back while `work` is running: loading screens and overlays show a Back button. It aborts the signal,
 * and the result is undefined, even if `work` never ends.
 */
export async function whileCancellable<Value>(work: (signal: AbortSignal) => Promise<Value>) {
  const waiting = new AbortController();
  let cancel = () => {};
  const cancelled = new Promise<undefined>((resolve) => {
    cancel = () => {
      waiting.abort();
      resolve(undefined);
    };
  });
  cancelWaiting.set(cancel);
  try {
    return await Promise.race([cancelled, work(waiting.signal)]);
  } finally {
    if (cancelWaiting.get() === cancel) cancelWaiting.set(undefined);
  }
}

/** Clears the flag even if work is still running. Used on sign-out and when the viewer closes. */
export function stopAllLoading(setFlag: FlagSetter) {
  const all = activeTasks.get(setFlag);
  if (!all?.size) return;
  all.clear();
  dispatch(setFlag(false));
}
