import { useEffect } from 'react';
import { incomingFiles } from '@/platform/incomingFiles';
import type { IncomingFile } from '@/platform/incomingFiles.types';
import { AlertService } from '@/services/dialogs/alertService';
import { TrackingEvent } from '@/services/trackingEvent';
import { AppOpenSource } from '@/services/trackingVocabulary';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openIncomingFile } from './incomingDocuments';
import { keepIncomingFile } from './keepIncomingFile';

const tellFailure = () =>
  AlertService.show({
    image: ImageAssets.TOAST_ERROR,
    title: 'Error',
    content: 'Failed to read the file. Please try again!',
  });

/** Opens what other apps share with this one, or open with it. */
export function useIncomingFiles() {
  useEffect(() => {
    let isTaking = false;
    const take = async (file: IncomingFile) => {
      // Of several at once the first is opened.
      if (isTaking) return;
      isTaking = true;
      if (file.hasStartedApp) void TrackingEvent.logAppOpen(AppOpenSource.OPEN_WITH_TAVIX);
      void TrackingEvent.logAppOpenShareExtension();
      await keepIncomingFile(file).then(openIncomingFile, tellFailure);
      isTaking = false;
    };
    return incomingFiles.onFile((file) => void take(file), tellFailure);
  }, []);
}
