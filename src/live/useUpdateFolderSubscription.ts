import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { changeFolder, type LiveFolder } from './folderEvents';
import { SUB_UPDATE_FOLDER } from './liveOperations';
import { useLiveSubscription } from './useLiveSubscription';

/** Follows new names, colours and stars of folders, and their end. */
export function useUpdateFolderSubscription() {
  useLiveSubscription<{ updateFolderSubscription: { folder: LiveFolder; subscriptionEvent: string } }>({
    operation: SUB_UPDATE_FOLDER,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (userId) => ({ input: { userId } }),
    onData: ({ updateFolderSubscription: { folder, subscriptionEvent } }) => changeFolder(folder, subscriptionEvent),
  });
}
