/*
 * Offers sharing in two places, the viewer's share button and an entry of its menu, both behind
 * the sign-in check of `withAccount`. For a stored document, the button puts `ShareSheet` into the
 * session's dialog, where the user picks the share screen or a copy. The menu entry skips that
 * sheet and opens the share screen directly.
 */
import { openShareScreen } from '@/documents/openShareScreen';
import { isSignedIn } from '@/services/storeAccess';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/trackingConstants';
import { TrackingEvent } from '@/services/trackingEvent';
import { ModalShareController } from '@/sharing/ModalShareController';
import { openedDocument } from './openedDocument';
import { handleSendACopy } from './saving/exportDocument';
import type { ViewerDialog, ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import type { ViewerMenuEntry } from './viewerMenuEntry';

/** Signed-out users are asked to sign in instead. */
export const withAccount =
  ({ signInPrompt }: ViewerSession, act: () => void) =>
  () => {
    // Checked at each press rather than when the handler is created, so signing in while the
    // document is open takes effect at once.
    if (isSignedIn()) act();
    else signInPrompt.current?.open();
  };

function handleShareDocument() {
  // The default makes `_id` a string even for a document that has none.
  const { _id = '', ...document } = openedDocument();
  openShareScreen({ _id, ...document });
}

const ShareSheet: ViewerDialog = ({ session, onClosed }) => (
  <ModalShareController
    handleShare={handleShareDocument}
    handleSendACopy={() => void handleSendACopy(session)}
    onClosed={onClosed}
  />
);

export const sharing: CreateViewerFeature = (session) => ({
  eventHandlers: {
    onSharePressed: withAccount(session, () => {
      // A local file has no link yet, so only a copy can be shared.
      if (openedDocument()._id) session.dialog.set(ShareSheet);
      else void handleSendACopy(session);
    }),
  },
});

export const shareEntry: ViewerMenuEntry = ({ session }) => ({
  id: 'share',
  title: 'Share',
  icon: 'share-icon',
  line: true,
  onPress: withAccount(session, () => {
    handleShareDocument();
    // Not awaited, so logging doesn't hold up the share screen.
    void TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.SHARE,
      elementPurpose: ELEMENT_PURPOSE_CLICK.SHARE_DOC_FROM_ACTION_SHEET_VIEWER,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Share',
    });
  }),
});
