import { AxiosError, type AxiosInstance, type InternalAxiosRequestConfig } from 'axios';
import { watchTransfer } from '@/platform/files/transferWatch';

type Watch = ReturnType<typeof watchTransfer>;

const watches = new WeakMap<InternalAxiosRequestConfig, { watch: Watch; isCallerDone: () => boolean }>();

function stopWatching(request?: InternalAxiosRequestConfig) {
  const watched = request && watches.get(request);
  watched?.watch.stop();
  return watched;
}

/**
 * Replaces the request timeout for uploads by one that restarts with every progress event. A large file may take longer
 * than the normal timeout, while a stalled upload must still fail.
 */
export function watchUploads(client: AxiosInstance) {
  client.interceptors.request.use((request) => {
    if (!(request.data instanceof FormData)) return request;
    const { signal, onUploadProgress } = request;
    const watch = watchTransfer({ signal: signal as AbortSignal | undefined });
    request.timeout = 0;
    request.signal = watch.signal;
    request.onUploadProgress = (progress) => {
      watch.onProgress(progress.loaded, progress.total ?? 0);
      onUploadProgress?.(progress);
    };
    watches.set(request, { watch, isCallerDone: () => Boolean(signal?.aborted || request.cancelToken?.reason) });
    return request;
  });
  client.interceptors.response.use(
    (response) => {
      stopWatching(response.config);
      return response;
    },
    (error) => {
      const watched = stopWatching(error.config);
      if (watched?.watch.signal.aborted && !watched.isCallerDone()) {
        throw new AxiosError('timeout exceeded', AxiosError.ECONNABORTED, error.config, error.request);
      }
      throw error;
    },
  );
}
