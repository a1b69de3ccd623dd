/*
 * Imports files that arrive from outside while the component is mounted: it copies the incoming
 * file, then opens the copy. Failures to receive, copy or open a file all end in the same alert.
 */
import { useEffect } from 'react';
import { incomingFiles } from '@/platform/arrivals/incomingFiles';
import type { IncomingFile } from '@/platform/arrivals/incomingFiles.types';
import { AlertService } from '@/services/dialogs/alertService';
import { AppOpenSource } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { ImageAssets } from '@/ui/images/imageAssets';
import { copyIncomingFile } from './copyIncomingFile';
import { openIncomingFile } from './incomingDocuments';

const showImportError = () =>
  AlertService.show({
    image: ImageAssets.TOAST_ERROR,
    title: 'Error',
    content: 'Failed to read the file. Please try again!',
  });

/** Imports files that the user shares with this app or opens in it. */
export function useIncomingFiles() {
  useEffect(() => {
    // Holds the URIs whose import is still running. It lives as long as the subscription.
    const importedUris = new Set<string>();
    const importFile = async (file: IncomingFile) => {
      // The file that started the app may be reported twice.
      if (importedUris.has(file.uri)) return;
      // Added before the first `await`, so a second report of the same file already finds it.
      importedUris.add(file.uri);
      if (file.hasStartedApp) void TrackingEvent.logAppOpen(AppOpenSource.OPEN_WITH_TAVIX);
      void TrackingEvent.logAppOpenShareExtension();
      await copyIncomingFile(file).then(openIncomingFile).catch(showImportError);
      // Lets the user open the same file again later. This line is reached after a failure too,
      // because the `catch` above has handled the error.
      importedUris.delete(file.uri);
    };
    return incomingFiles.onFile((file) => void importFile(file), showImportError);
  }, []);
}
