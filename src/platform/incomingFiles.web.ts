/*
 * Passes files from two outside events, `file` and `openWith`, to one listener once
 * `keepIncomingFile` has resolved; when it rejects, `onFailure` runs instead.
 */
import { onOutsideEvent } from './developmentBridge';
import type { IncomingFiles } from './incomingFiles.types';
import { keepIncomingFile } from './keepIncomingFile';

export const incomingFiles: IncomingFiles = {
  onFile(listener, onFailure) {
    const receive = (file: File) => void keepIncomingFile(file, file.name).then(listener, onFailure);
    const stops = [onOutsideEvent('file', receive), onOutsideEvent('openWith', receive)];
    return () => {
      for (const stop of stops) stop();
    };
  },
};
