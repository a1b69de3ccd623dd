import { useEffect } from 'react';
import { incomingFiles } from '@/platform/incomingFiles';
import { AlertService } from '@/services/dialogs/alertService';
import { TrackingEvent } from '@/services/trackingEvent';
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
  useEffect(
    () =>
      incomingFiles.onFile((file) => {
        void TrackingEvent.logAppOpenShareExtension();
        void keepIncomingFile(file).then(openIncomingFile, tellFailure);
      }, tellFailure),
    [],
  );
}
