import type { TransferOptions } from './fileStore.types';

const IDLE_TIMEOUT_MS = 60000;

/**
 * Ends a transfer that stands still, or that its caller gives up. A big file may take its time as long as it moves,
 * so the limit counts from the last progress.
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
