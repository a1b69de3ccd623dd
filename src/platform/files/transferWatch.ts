import { getAppState, onAppStateChange } from '../appState';
import type { TransferOptions } from './fileStore.types';

const IDLE_TIMEOUT_MS = 60000;

/**
 * Aborts a transfer that makes no progress or is cancelled by its caller. The timeout restarts with every progress
 * event, since large files may take long. It is paused in the background: iOS goes on with uploads there, but suspends
 * the app, which would find the time expired when the user returns.
 */
export function watchTransfer({ signal, onProgress }: TransferOptions, limit = IDLE_TIMEOUT_MS) {
  const controller = new AbortController();
  const cancel = () => controller.abort();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimeout = () => {
    clearTimeout(timer);
    if (getAppState() !== 'background') timer = setTimeout(cancel, limit);
  };
  restartTimeout();
  const ignoreAppState = onAppStateChange(restartTimeout);
  signal?.addEventListener('abort', cancel);
  if (signal?.aborted) cancel();
  return {
    signal: controller.signal,
    onProgress: (sent: number, total: number) => {
      restartTimeout();
      onProgress?.(sent, total);
    },
    stop: () => {
      clearTimeout(timer);
      ignoreAppState();
      signal?.removeEventListener('abort', cancel);
    },
  };
}
