/*
 * Applies live folder events to the folder lists in the store. Created folders enter through
 * `addCreatedFolder`, which checks the workspace first, and the other events through
 * `changeFolder`, which picks a handler by the event's name. In both, the owner's type decides
 * which list is affected. Starred folders are kept in a list of their own, so changes to details
 * and stars are sent there as well.
 */
import { sortOptionsOf } from '@/folders/useFilterFolder';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { dispatch, getState } from '@/services/storeAccess';
import { DocumentTypes } from '@/state/document/documentEnums';
import { FolderSubscriptionAction, FolderType } from '@/state/folder/folderEnums';
import {
  addFolderToList,
  getOrganizationFolders,
  getPersonalFolders,
  updateFoldersData,
} from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { FolderData } from '@/state/records';

const listOfOwner: Partial<Record<string, FolderType>> = {
  [DocumentTypes.Personal]: FolderType.MyFolder,
  [DocumentTypes.Organization]: FolderType.ZuravaFolder,
  [DocumentTypes.OrganizationTeam]: FolderType.TeamFolder,
};

/**
 * Gives undefined for a missing or unknown owner type. The two callers fall back differently: to
 * My Folder for a created folder, and to the search list for a change.
 */
const findList = ({ belongsTo }: FolderData) => listOfOwner[belongsTo?.type ?? ''];

/** Personal folders don't include their workspace. They belong to the selected one if its list contains them. */
function isInSelectedWorkspace(folder: FolderData) {
  const { authentication, folder: lists } = getState();
  const organization = authentication.organizationSelect?.organization;
  const locationId = folder.belongsTo?.location?._id;
  switch (folder.belongsTo?.type) {
    case DocumentTypes.Organization:
      return locationId === organization?._id;
    case DocumentTypes.OrganizationTeam:
      // False if no Zurava is selected or the team isn't among its teams.
      return Boolean(organization?.teams?.some(({ _id }) => _id === locationId));
    default:
      // A personal folder that has just been created is usually not in the list yet, so this gives
      // false and `addCreatedFolder` reloads.
      return lists.myFolders.folders.some(({ _id }) => _id === folder._id);
  }
}

function addToLists(folder: FolderData, folderType: FolderType) {
  dispatch(addFolderToList({ folder, folderType }));
  // The screen for moving documents shows a separate list, which needs the new folder too while
  // that screen is open.
  if (NavigationService.checkMatchScreen(RouteName.MOVE_DOCUMENTS)) {
    dispatch(addFolderToList({ folder, folderType: FolderType.MoveFolder }));
  }
}

function reloadMyFolders() {
  const { authentication, folder } = getState();
  const orgId = authentication.organizationSelect?.organization?._id;
  const request = { folderType: FolderType.MyFolder, sortOptions: sortOptionsOf(folder.filterFolder) };
  // My Folders are loaded per workspace: from the selected Zurava if there is one, otherwise from
  // the personal workspace. The current sort order is kept.
  dispatch(orgId ? getOrganizationFolders({ ...request, orgId }) : getPersonalFolders(request));
}

export function addCreatedFolder(folder: FolderData) {
  const folderType = findList(folder) ?? FolderType.MyFolder;
  // A folder of another Zurava, or of a team outside the selected one, passes neither condition
  // and is ignored.
  if (isInSelectedWorkspace(folder)) addToLists(folder, folderType);
  // The event doesn't say which workspace a new personal folder belongs to, so reload the list.
  else if (folderType === FolderType.MyFolder) reloadMyFolders();
}

function changeInfo(folder: FolderData, folderType: FolderType) {
  dispatch(updateFoldersData({ type: 'update', folder, folderType, behavior: 'update' }));
  // The folder may be shown in Starred as well, where its old details would otherwise remain.
  dispatch(updateFoldersData({ type: 'update', folder, folderType: FolderType.StarredFolder, behavior: 'update' }));
}

function changeStar(folder: FolderData, folderType: FolderType) {
  dispatch(updateFoldersData({ type: 'update', folder, folderType, behavior: 'star' }));
  const userId = getState().authentication.currentUser._id;
  const isStarred = Boolean(userId && folder.listUserStar?.includes(userId));
  // An unstarred folder is removed whatever its workspace, but a starred one must belong to the
  // selected workspace to be added. A folder of a team in another Zurava therefore never enters
  // this list through its star event.
  if (!isStarred || isInSelectedWorkspace(folder)) {
    const type = isStarred ? 'add' : 'delete';
    dispatch(updateFoldersData({ type, folder, folderType: FolderType.StarredFolder, behavior: 'star' }));
  }
}

function removeFolder(folder: FolderData, folderType: FolderType) {
  const isOpen = folder._id === getState().folder.folderSelected._id;
  // The dialog concerns users who have a document on screen, or loading, while the folder selected
  // in the store is deleted. Elsewhere the folder just leaves its list.
  if (isOpen && [RouteName.VIEWER, RouteName.DOCUMENT_LOADING].some(NavigationService.checkMatchScreen)) {
    ModalReloadViewerService.open();
  }
  dispatch(updateFoldersData({ type: 'delete', folder, folderType, behavior: 'delete' }));
}

const changes: Partial<Record<string, (folder: FolderData, folderType: FolderType) => void>> = {
  [FolderSubscriptionAction.SUB_UPDATE_FOLDER_INFO_EVENT]: changeInfo,
  [FolderSubscriptionAction.SUB_UPDATE_STARRED_FOLDER_EVENT]: changeStar,
  [FolderSubscriptionAction.SUB_DELETE_FOLDER_EVENT]: removeFolder,
};

/**
 * An event without an entry in `changes` does nothing.
 */
export const changeFolder = (folder: FolderData, event: string) =>
  changes[event]?.(folder, findList(folder) ?? FolderType.SearchFolder);
