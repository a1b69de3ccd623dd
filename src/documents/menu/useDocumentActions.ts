/*
 * Builds the entries of a document's action sheet: their titles, whether they are disabled and
 * what a press does. Permissions, the star and the open folder are read through hooks, so the
 * entries are rebuilt with current values on each render. Apart from the star, the handlers hand
 * their work to close as a callback instead of running it directly, which leaves it to the sheet
 * when the next screen or dialog appears.
 */
import { isRegisteredByOther } from '@/cloud/driveAccess';
import { canRenameFile } from '@/cloud/driveFileName';
import { convertMimeType } from '@/services/texts/fileNames';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { updateDocumentStar } from '@/state/document/documentSlice';
import { getFolderSelectedState } from '@/state/folder/folderSelectors';
import { updateFolderDocsStar } from '@/state/folder/folderSlice';
import { getTabDocType } from '@/state/home/homeSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import type { SelectorItemData } from '@/ui/components/SelectorItem';
import { Colors } from '@/ui/theme/colors';
import { copyLink } from '../copyLink';
import { DocumentPermission } from '../documentPermissions';
import { useDocumentPermissions } from '../useDocumentPermissions';
import { isDeletedForEveryone } from './removalRule';
import { useRemoveDocuments } from './useRemoveDocuments';
import { useShareDocumentAction } from './useShareDocumentAction';

async function openRename(document: DocumentData) {
  // The check is asynchronous and can refuse, in which case the rename screen is not opened.
  if (!(await canRenameFile(document))) return;
  // The remote id is withheld for a document registered by someone else, so the rename screen
  // receives nothing with which to address the remote file.
  NavigationService.navigate(RouteName.RENAME_DOCUMENT, {
    documentId: document._id,
    documentName: document.name,
    documentMimeType: convertMimeType(document.mimeType),
    documentService: document.service,
    documentRemoteId: isRegisteredByOther(document) ? undefined : document.remoteId,
    enableGoogleSync: document.enableGoogleSync,
  });
}

/** Returns the entries of the action sheet. Each closes the sheet, then acts on the document. */
export function useDocumentActions(document: DocumentData, close: BottomSheetHandle['close']): SelectorItemData[] {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId) ?? '';
  // An open folder is recognized by the id of the selected folder. It decides below which slice
  // receives the change of the star.
  const isFolderOpen = !!useAppSelector(getFolderSelectedState)._id;
  const docType = useAppSelector(getTabDocType);
  const { hasPermission } = useDocumentPermissions({ document });
  const removeDocuments = useRemoveDocuments();
  const share = useShareDocumentAction();
  const isStarred = !!document.listUserStar?.includes(userId);

  const toggleStar = () => {
    // isStarred carries the state wanted after the press, not the present one: for a starred
    // document, false is sent.
    const star = { id: userId, documentId: document._id, clientId: userId, docType, isStarred: !isStarred };
    // Both actions take the same payload. The folder's documents are starred through an action of
    // the folder slice, those of the tabs through the document slice.
    dispatch(isFolderOpen ? updateFolderDocsStar(star) : updateDocumentStar(star));
    // Nothing has to wait for the sheet here, so the change is dispatched first and close gets no
    // callback.
    close();
  };

  const pressCopyLink = () => {
    // Logged at the press and outside the callback, so the event does not depend on whether the
    // link is copied afterwards.
    TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.COPY_LINK,
      elementPurpose: ELEMENT_PURPOSE_CLICK.COPY_DOC_LINK_FROM_ACTION_SHEET_DOC_LIST,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Copy link',
    });
    close(() => copyLink(document._id));
  };

  const pressShare = () => {
    TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.SHARE,
      elementPurpose: ELEMENT_PURPOSE_CLICK.SHARE_DOC_FROM_ACTION_SHEET_DOC_LIST,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Share',
    });
    // As with the link, the press is logged before the sheet closes, and sharing itself waits in
    // the callback.
    close(() => share(document));
  };

  // The array order is the order of the rows. Some `line` values depend on the permission of the
  // following entry: Make a Copy has it set when Rename is not permitted, Move when Remove is
  // permitted. Moving or dropping an entry therefore means checking the `line` of the one before
  // it. Entries without permission stay in the list and are marked with `disable`.
  return [
    {
      id: 'pdfInfo',
      title: 'File Info',
      icon: 'document-info',
      onPress: () => close(() => NavigationService.navigate(RouteName.DOCUMENT_INFO, { documentId: document._id })),
    },
    {
      id: 'makeACopy',
      title: 'Make a Copy',
      icon: 'copy',
      iconColor: Colors.NEUTRAL_60,
      line: !hasPermission(DocumentPermission.RENAME),
      onPress: () => close(() => NavigationService.navigate(RouteName.MAKE_A_COPY, { document })),
    },
    {
      id: 'rename',
      title: 'Rename',
      icon: 'basic-edit',
      line: true,
      disable: !hasPermission(DocumentPermission.RENAME),
      onPress: () => close(() => openRename(document)),
    },
    { id: 'copyLink', title: 'Copy link', icon: 'basic-link', onPress: pressCopyLink },
    { id: 'share', title: 'Share', icon: 'share-icon', line: true, onPress: pressShare },
    {
      id: 'star',
      title: isStarred ? 'Unstar' : 'Star',
      icon: isStarred ? 'basic-star' : 'basic-starred',
      iconColor: Colors.NEUTRAL_60,
      onPress: toggleStar,
    },
    {
      id: 'move',
      title: 'Move',
      icon: 'basic-move',
      iconColor: Colors.NEUTRAL_60,
      line: hasPermission(DocumentPermission.REMOVE),
      disable: !hasPermission(DocumentPermission.MOVE),
      // The move screen takes a list, because the selection bar opens the same route with several
      // documents.
      onPress: () => close(() => NavigationService.navigate(RouteName.MOVE_DOCUMENTS, { documents: [document] })),
    },
    {
      id: 'remove',
      title: isDeletedForEveryone(document) ? 'Delete' : 'Remove',
      icon: 'basic-trash',
      disable: !hasPermission(DocumentPermission.REMOVE),
      // The second argument, which the selection bar sets to true, is left out here because this
      // is the removal of one document from its menu. The title above depends on the document
      // alone, whereas the wording of the confirmation also depends on the tab.
      onPress: () => close(() => removeDocuments([document])),
    },
  ];
}
