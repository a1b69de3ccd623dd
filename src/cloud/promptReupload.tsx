/*
 * Guides the user when the file of a cloud document is missing. `promptReupload` shows the first
 * dialog: "Upload" leads to the drive's picker, and "Cancel" to a second dialog that offers to
 * delete the document. A stored choice can suppress that second dialog.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { delay } from '@/services/requestHelpers';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { dispatch, getState } from '@/services/storeAccess';
import { getCurrentOrgUser } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { deleteDocumentList } from '@/state/document/documentSlice';
import { getTabDocType } from '@/state/home/homeSelectors';
import { setTab } from '@/state/home/homeSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { AlertModalSyncFail } from './AlertModalSyncFail';
import { findPicker, ModalMode, ModalPickerService } from './modalPickerService';

interface DocumentWithoutFile {
  _id?: string;
  name?: string;
  isPersonal?: boolean;
  service: CloudProvider;
}

export const showFileMissing = (document: DocumentWithoutFile) =>
  AlertService.show({ contentCustom: () => <AlertModalSyncFail {...document} />, labelButtonNo: 'Ok' });

/** Opens the picker. If no screen has mounted one, navigates to the user's documents first, where there is one. */
async function openPicker(service: CloudProvider) {
  // Waits about two seconds at most, 20 rounds of 100 ms, for a screen to mount the picker. Only
  // the first round navigates, and a picker that is already mounted skips the loop.
  for (let round = 0; !findPicker() && round < 20; round += 1) {
    if (round === 0) {
      dispatch(setTab(DocumentFilterTypes.MyDocument));
      NavigationService.navigate(RouteName.DOCUMENT);
    }
    await delay(100);
  }
  ModalPickerService.open(service === 'google' ? ModalMode.Google : ModalMode.Dropbox);
}

function promptDeletion({ _id = '', name, isPersonal }: DocumentWithoutFile, image: number) {
  // Once the user has ticked the box, cancelling the first dialog leaves the document as it is
  // without another question.
  if (LocalStorageService.getBoolean(StorageKey.removeDocumentUploadFromDrive)) return;
  // Runs for both buttons. An unticked box saves nothing.
  const keepChoice = (isTicked: boolean) => {
    if (isTicked) LocalStorageService.save(StorageKey.removeDocumentUploadFromDrive, true);
  };
  ConfirmModalService.show({
    image,
    title: 'Do you want to delete this document?',
    renderContent: () => (
      <Text center>
        <Text bold>{name}</Text>
        {
          '\nIt seems like you cannot upload any file to reconnect. Would you like to delete it from your document list?'
        }
      </Text>
    ),
    checkBox: true,
    contentCheckbox: 'Do not ask me again',
    labelButtonYes: 'Delete',
    onPressYes(isTicked) {
      // Read when the button is pressed, so that the deletion uses the current user, organization
      // and tab. Personal documents are deleted under the user's own id, others under that of the
      // organization user.
      const state = getState();
      const clientId = isPersonal ? state.authentication.currentUser._id : getCurrentOrgUser(state)._id;
      dispatch(deleteDocumentList({ listDocIds: [_id], clientId, isNotify: true, docType: getTabDocType(state) }));
      keepChoice(isTicked);
    },
    labelButtonNo: 'No, thanks',
    onPressNo: keepChoice,
  });
}

/** For a document whose file is missing: offers to upload another one, or to delete the document. */
export function promptReupload(document: DocumentWithoutFile, deletionImage = ImageAssets.TOAST_WARNING) {
  ConfirmModalService.show({
    customAllContent: () => <AlertModalSyncFail {...document} />,
    labelButtonYes: 'Upload',
    onPressYes: () => void openPicker(document.service),
    labelButtonNo: 'Cancel',
    // Both dialogs use the same service, so the pause gives the first one time to close before the
    // second is shown.
    onPressNo: () => setTimeout(() => promptDeletion(document, deletionImage as number), 100),
  });
}
