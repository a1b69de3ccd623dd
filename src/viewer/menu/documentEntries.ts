/*
 * Supplies more menu entries that need nothing from the session, only what the menu hands them.
 * Each is a function that is called while the menu renders and returns the row's title, icon and
 * action for the document and user of that moment. The order of the rows, and whether they are
 * hidden for local files, is decided in createMenu.
 */
import { copyLink } from '@/documents/copyLink';
import { ModalFeedbackService } from '@/services/dialogs/modalFeedbackService';
import { dispatch } from '@/services/storeAccess';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { updateDocumentStarInViewer } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { Colors } from '@/ui/theme/colors';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

export const fileInfoEntry: ViewerMenuEntry = ({ document: { _id: documentId } }) => ({
  id: 'pdfInfo',
  title: 'File Info',
  icon: 'document-info',
  onPress: () => NavigationService.navigate(RouteName.DOCUMENT_INFO, { documentId }),
});

export const copyLinkEntry: ViewerMenuEntry = ({ document }) => ({
  id: 'copyLink',
  title: 'Copy link',
  icon: 'basic-link',
  onPress() {
    // Isn't awaited, so the event below counts presses and not successful copies.
    void copyLink(document._id);
    void TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.COPY_LINK,
      elementPurpose: ELEMENT_PURPOSE_CLICK.COPY_DOC_LINK_FROM_ACTION_SHEET_VIEWER,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Copy link',
    });
  },
});

export const starEntry: ViewerMenuEntry = ({ document, docType, userId }) => {
  // A document without a list of stars counts as not starred.
  const isStarred = !!document.listUserStar?.includes(userId);
  return {
    id: 'star',
    title: isStarred ? 'Unstar' : 'Star',
    icon: isStarred ? 'basic-star' : 'basic-starred',
    onPress() {
      // The flag holds the wanted state, not the present one: pressing Star on an unstarred
      // document sends true. It is fixed when the menu renders, so it matches the title that the
      // user pressed.
      const star = { id: userId, documentId: document._id, clientId: userId, docType, isStarred: !isStarred };
      dispatch(updateDocumentStarInViewer(star));
    },
  };
};

export const feedbackEntry: ViewerMenuEntry = () => ({
  id: 'feedback',
  title: 'Share feedback',
  icon: 'basic-starred',
  iconColor: Colors.WARNING_50,
  onPress: ModalFeedbackService.show,
});
