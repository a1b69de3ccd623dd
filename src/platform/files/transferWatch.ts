import type { TransferOptions } from './fileStore.types';

const IDLE_TIMEOUT_MS = 60000;

/**
 * Aborts a transfer that makes no progress or is cancelled by its caller. The timeout restarts with every progress
 * event, since large files may take long.
 */
export function watchTransfer({ signal, onProgress }: TransferOptions, limit = IDLE_TIMEOUT_MS) {
  const controller = new AbortController();
  const cancel = () => controller.abort();
  let timer = setTimeout(cancel, limit);
  signal?.addEventListener('abort', cancel);
  if (signal?.aborted) cancel();
  return {
    signal: controller.signal,
    onProgress: (sent: number, total: number) => {
      clearTimeout(timer);
      timer = setTimeout(cancel, limit);
      onProgress?.(sent, total);
    },
    stop: () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', cancel);
    },
  };
}
