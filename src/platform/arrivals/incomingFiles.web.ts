/*
 * Passes files that are shared into the page or opened with it to one listener, as object URLs
 * with their names.
 */
import { onExternalEvent } from './developmentBridge';
import type { IncomingFiles } from './incomingFiles.types';

export const incomingFiles: IncomingFiles = {
  onFile(listener) {
    const receive = (file: File) => listener({ uri: URL.createObjectURL(file), name: file.name });
    const stops = [onExternalEvent('file', receive), onExternalEvent('openWith', receive)];
    return () => {
      for (const stop of stops) stop();
    };
  },
};
