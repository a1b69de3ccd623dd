/*
 * Listens for new folders of up to three owners at once and hands each folder to addCreatedFolder,
 * which decides whether it belongs on screen.
 */
import { SUB_CREATE_FOLDER } from '@/folders/folderGraphql';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { getCurrentUserId, getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { addCreatedFolder } from './folderEvents';

const useFoldersOf = (ownerId?: string) =>
  useLiveSubscription<'createFolderSubscription'>({
    operation: SUB_CREATE_FOLDER,
    keyId: ownerId,
    // The server takes the owner's id as clientId, also for a team or a Zurava.
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: ({ createFolderSubscription }) => addCreatedFolder(createFolderSubscription.folder),
  });

/** The server announces new folders by owner: the user, the selected team and the selected Zurava. */
export function useCreateFolderSubscription() {
  // All three hooks run on each render, even with no team or Zurava selected, because hooks can't
  // be called conditionally.
  useFoldersOf(useAppSelector(getCurrentUserId));
  useFoldersOf(useAppSelector(getTeamSelected)?._id);
  useFoldersOf(useAppSelector(getOrgSelect)?.organization?._id);
}
