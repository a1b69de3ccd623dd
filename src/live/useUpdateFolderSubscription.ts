/*
 * Applies folder events to the store and takes the user out of a folder that no longer exists. A
 * delete event, or a NOT_FOUND answer after a reconnect, records the folder's ID. An effect then
 * shows the alert as soon as that folder is selected and its screen is in front, and the alert's
 * button goes back.
 */
import { useEffect, useState } from 'react';
import { openFolderId } from '@/documents/documentListRequest';
import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { SUB_UPDATE_FOLDER } from '@/folders/folderGraphql';
import { queryGetFolderDetail } from '@/folders/foldersApi';
import { AlertService } from '@/services/dialogs/alertService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { getState } from '@/services/storeAccess';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { FolderSubscriptionAction } from '@/state/folder/folderEnums';
import { getFolderSelectedState } from '@/state/folder/folderSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { renderFolderDeleted } from './FolderDeleted';
import { changeFolder } from './folderEvents';

/** Leaves a deleted folder, also if the user returns to it later from a search or the file info. */
function useLeavingFolder() {
  const { _id, name } = useAppSelector(getFolderSelectedState);
  const isInFront = useAppSelector(getCurrentScreenState) === RouteName.FOLDER_DOCUMENT_LIST;
  const [deletedId, setDeletedId] = useState<string>();
  // With folder A open and B deleted this is false, and it turns true when the user opens B.
  // `deletedId` holds one ID, until the next deletion replaces it.
  const isStranded = isInFront && !!_id && _id === deletedId;

  useEffect(() => {
    if (!isStranded) return;
    // Taken when the alert appears, so the button goes back from this screen even if another one
    // is current by then.
    const screen = NavigationService.currentScreen();
    AlertService.show({
      contentCustom: renderFolderDeleted(name),
      isDisableBackdrop: true,
      onPressNo: () => NavigationService.goBack(screen),
    });
  }, [isStranded, name]);

  // The event may have been missed.
  useRefetchOnReconnect(async () => {
    if (!_id) return;
    // Success and failure both become an object with a `code`, so a failed request is handled
    // below instead of rejecting.
    const { code } = await queryGetFolderDetail(_id).then(() => ({ code: '' }), extractError);
    // Recorded even if the user has left the folder during the request, because the alert waits
    // for its return. The permission case navigates at once, so it first checks that the folder is
    // still open.
    if (code === ERROR_CODE.NOT_FOUND) setDeletedId(_id);
    // The user has lost the team or Zurava that the folder belongs to.
    if (code === ERROR_CODE.NO_PERMISSION && openFolderId(getState()) === _id) NavigationService.popToTop();
  });
  return setDeletedId;
}

/** Updates folders that are renamed, recoloured, starred or deleted. */
export function useUpdateFolderSubscription() {
  const leaveFolder = useLeavingFolder();
  useLiveSubscription<'updateFolderSubscription'>({
    operation: SUB_UPDATE_FOLDER,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (userId) => ({ input: { userId } }),
    onData({ updateFolderSubscription: { folder, subscriptionEvent } }) {
      changeFolder(folder, subscriptionEvent);
      if (subscriptionEvent === FolderSubscriptionAction.SUB_DELETE_FOLDER_EVENT) leaveFolder(folder._id);
    },
  });
}
