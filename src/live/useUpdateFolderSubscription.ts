import { SUB_UPDATE_FOLDER } from '@/folders/folderOperations';
import { useLiveSubscription } from '@/services/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import type { FolderData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { changeFolder } from './folderEvents';

/** Follows new names, colours and stars of folders, and their end. */
export function useUpdateFolderSubscription() {
  useLiveSubscription<{ updateFolderSubscription: { folder: FolderData; subscriptionEvent: string } }>({
    operation: SUB_UPDATE_FOLDER,
    keyId: useAppSelector(getCurrentUserId),
    toVariables: (userId) => ({ input: { userId } }),
    onData: ({ updateFolderSubscription: { folder, subscriptionEvent } }) => changeFolder(folder, subscriptionEvent),
  });
}
