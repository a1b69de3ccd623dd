/*
 * Takes the user from a document to its link settings, which are a screen on tablets and a bottom
 * sheet elsewhere. A document in a cloud drive needs the user's consent first, because sharing
 * uploads it; others need no confirmation. Whether the size limit is checked on the way depends on
 * where the document is stored and where the call came from.
 */
import { showAlertFileSizeTooLarge } from '@/cloud/cloudPrompts';
import { isInCloudDrive } from '@/cloud/storeCloudDocument';
import { isTablet } from '@/platform/platformInfo';
import { BottomSheetShareByLinkService } from '@/services/dialogs/bottomSheetShareByLinkService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { dispatch } from '@/services/storeAccess';
import type { DocumentDetail } from '@/state/document/documentState';
import { readSharingSetting } from '@/state/documentPermission/documentPermissionSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ImageAssets } from '@/ui/images/imageAssets';
import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';

function open({ _id: documentId = '', isPersonal }: DocumentDetail) {
  // Reload the setting: there is no live event for sharers when another user changes it.
  dispatch(readSharingSetting({ documentId }));
  // isOrg is true unless isPersonal is true, so also while isPersonal is undefined.
  const params = { documentId, isOrg: !isPersonal, titleHeader: 'Share by link' };
  if (isTablet()) NavigationService.navigate(RouteName.SHARE_SETTING, params);
  else BottomSheetShareByLinkService.show(documentId);
}

function openUnlessTooLarge(document: DocumentDetail) {
  if (isTooLarge(document.size)) showAlertFileSizeTooLarge(MAXIMUM_FILE_SIZE);
  else open(document);
}

/** Opens the link settings of a document. */
export function openShareByLink(document: DocumentDetail, { isFromViewer = false } = {}) {
  if (!isInCloudDrive(document)) {
    // In the viewer, the size limit also applies to documents that are already uploaded.
    if (isFromViewer) openUnlessTooLarge(document);
    else open(document);
    return;
  }
  // The dialog isn't awaited: this function returns while it is open, and the settings open only
  // from onPressYes.
  void ConfirmModalService.show({
    image: ImageAssets.CANNOT_SHARE_JUST_YET,
    title: "Oops! Can't share just yet",
    content:
      'Enable sharing link for your document before sending it to your friends. Your file will be uploaded to Tavix.',
    labelButtonYes: 'Enable sharing link',
    // The file has yet to be uploaded, so the limit applies here whatever isFromViewer says.
    onPressYes: () => openUnlessTooLarge(document),
    labelButtonNo: 'Cancel',
  });
}
