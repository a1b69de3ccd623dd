import { getCurrentUserId, getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { addCreatedFolder, type LiveFolder } from './folderEvents';
import { SUB_CREATE_FOLDER } from './liveOperations';
import { useLiveSubscription } from './useLiveSubscription';

const useFoldersOf = (ownerId?: string) =>
  useLiveSubscription<{ createFolderSubscription: { folder: LiveFolder } }>({
    operation: SUB_CREATE_FOLDER,
    keyId: ownerId,
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: ({ createFolderSubscription }) => addCreatedFolder(createFolderSubscription.folder),
  });

/** New folders are announced by owner: the user, the selected team and the selected Zurava. */
export function useCreateFolderSubscription() {
  useFoldersOf(useAppSelector(getCurrentUserId));
  useFoldersOf(useAppSelector(getTeamSelected)?._id);
  useFoldersOf(useAppSelector(getOrgSelect)?.organization?._id);
}
