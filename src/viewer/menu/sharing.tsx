import { openShareScreen } from '@/documents/openShareScreen';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { ModalShareController } from '@/sharing/ModalShareController';
import { handleSendACopy } from '../saving/exportDocument';
import { openedDocument } from '../session/openedDocument';
import type { CreateViewerFeature } from '../session/viewerFeature';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

function handleShareDocument() {
  const { _id = '', ...document } = openedDocument();
  openShareScreen({ _id, ...document });
}

export const sharing: CreateViewerFeature = ({ dialog, signIn, viewer }) => {
  const sendACopy = () => void handleSendACopy(viewer);
  return {
    eventHandlers: {
      onSharePressed: signIn.withAccount(() => {
        // A local file has no link yet, so only a copy can be shared.
        if (openedDocument()._id) {
          dialog.set((onClosed) => (
            <ModalShareController handleShare={handleShareDocument} handleSendACopy={sendACopy} onClosed={onClosed} />
          ));
        } else sendACopy();
      }),
    },
  };
};

export const shareEntry: ViewerMenuEntry = () => ({
  id: 'share',
  title: 'Share',
  icon: 'share-icon',
  line: true,
  onPress() {
    handleShareDocument();
    void TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.SHARE,
      elementPurpose: ELEMENT_PURPOSE_CLICK.SHARE_DOC_FROM_ACTION_SHEET_VIEWER,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Share',
    });
  },
});
