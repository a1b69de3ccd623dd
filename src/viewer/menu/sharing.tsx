/*
 * Lets the user share the document through the viewer's share button or the more menu. The button
 * asks for an account first, then shows a menu with both ways of sharing, or sends a copy at once
 * if the document has no id. The entry in the more menu skips that choice and goes straight to the
 * share screen.
 */
import { openShareScreen } from '@/documents/openShareScreen';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { ModalShareController } from '@/sharing/ModalShareController';
import type { DocumentDetail } from '@/state/document/documentState';
import { handleSendACopy } from '../saving/exportDocument';
import type { OpenViewer } from '../session/OpenViewer';
import { useViewerDocument } from '../session/useViewerDocument';
import type { CreateViewerFeature } from '../session/viewerFeature';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

/**
 * The default turns a missing _id into a string for openShareScreen.
 */
const handleShareDocument = ({ _id = '', ...document }: DocumentDetail) => openShareScreen({ _id, ...document });

function ShareMenu({ viewer, onClosed }: { viewer: OpenViewer; onClosed: () => void }) {
  const document = useViewerDocument(viewer);
  return (
    <ModalShareController
      document={document}
      handleShare={() => handleShareDocument(document)}
      handleSendACopy={() => void handleSendACopy(viewer)}
      onClosed={onClosed}
    />
  );
}

/**
 * The id is read inside the handler, at each press. A document that gets its id while it is open
 * therefore gets the share menu from then on.
 */
export const sharing: CreateViewerFeature = ({ dialog, signIn, viewer }) => {
  return {
    eventHandlers: {
      onSharePressed: signIn.withAccount(() => {
        // A local file has no link yet, so only a copy can be shared.
        if (viewer.documentId) dialog.set((onClosed) => <ShareMenu viewer={viewer} onClosed={onClosed} />);
        else void handleSendACopy(viewer);
      }),
    },
  };
};

/**
 * In createMenu this is hidden from signed-in users while the document has no _id, whereas
 * signed-out users see it and are asked to sign in.
 */
export const shareEntry: ViewerMenuEntry = ({ document }) => ({
  id: 'share',
  title: 'Share',
  icon: 'share-icon',
  line: true,
  onPress() {
    handleShareDocument(document);
    void TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.SHARE,
      elementPurpose: ELEMENT_PURPOSE_CLICK.SHARE_DOC_FROM_ACTION_SHEET_VIEWER,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Share',
    });
  },
});
