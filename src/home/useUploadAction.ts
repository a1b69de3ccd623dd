import { useContext, useRef } from 'react';
import { isTablet } from '@/platform/platformFacts';
import { AlertService } from '@/services/dialogs/alertService';
import { ModalNotifyUploadToMemberService } from '@/services/dialogs/modalNotifyUploadToMemberService';
import { isImage } from '@/services/fileNames';
import { getState } from '@/services/storeAccess';
import { getCurrentOrgUser, getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getFolderSelectedState } from '@/state/folder/folderSelectors';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import { GlobalContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { pickFilesFromLocal } from '@/upload/pickFilesFromLocal';
import { UploadComponentRef } from '@/upload/uploadComponentRef';
import type { UploadStackItem } from '@/upload/uploadStackItem';

/** How long the menu takes to leave; the chosen source starts only then. */
export const DURATION = isTablet() ? 500 : 100;

/** Whether the members of the place hear of a batch of files. */
async function decideNotifyMembers(currentDocType: DocumentFilterTypes) {
  if (currentDocType === DocumentFilterTypes.Team) return true;
  if (currentDocType !== DocumentFilterTypes.Zurava || getCurrentOrgUser(getState()).isPersonal) return false;
  const stored = LocalStorageService.getBoolean(StorageKey.notifyUploadOrg);
  if (stored !== undefined) return stored;
  const members = getOrgSelect(getState())?.organization?.totalMember ?? 0;
  return members > 1 && ModalNotifyUploadToMemberService.show();
}

async function uploadFromDevice(currentDocType: DocumentFilterTypes) {
  try {
    const picked = await pickFilesFromLocal();
    if (!picked.length) return;
    const isNotify = await decideNotifyMembers(currentDocType);
    const state = getState();
    const { _id: userId = '', isPersonal = false } = getCurrentOrgUser(state);
    const place = {
      isNotify,
      currentDocType,
      folderId: getFolderSelectedState(state)?._id,
      teamId: getTeamSelected(state)?._id,
      orgId: getOrgSelect(state)?.organization?._id,
      userInfo: { userId, isPersonal },
    };
    UploadComponentRef.current?.addFilesToStack(
      picked.map((file): UploadStackItem => {
        const { name, uri, fileCopyUri, type } = file;
        return { ...file, ...place, thumbnail: isImage(type) ? { name, uri, fileCopyUri, type } : undefined };
      }),
    );
  } catch {
    AlertService.show({
      image: ImageAssets.TOAST_ERROR,
      title: 'Can not upload file',
      content: 'Failed to upload the file. Please try again!',
    });
  }
}

/** Opens the upload menu and starts what is chosen there. */
export function useUploadAction(setShowPopover: (isShown: boolean) => void) {
  const menuSheetRef = useRef<BottomSheetHandle>(null);
  const { currentDocType } = useContext(GlobalContext);

  const open = () => (isTablet() ? setShowPopover(true) : menuSheetRef.current?.open());
  const close = ({ startCallBack }: { startCallBack?: () => void } = {}) => {
    if (isTablet()) setShowPopover(false);
    else menuSheetRef.current?.close();
    if (startCallBack) setTimeout(startCallBack, DURATION);
  };

  return {
    menuSheetRef,
    open,
    close,
    uploadFromDevice: () => close({ startCallBack: () => uploadFromDevice(currentDocType) }),
  };
}
