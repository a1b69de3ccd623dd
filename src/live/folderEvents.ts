import { AlertService } from '@/services/dialogs/alertService';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { dispatch, getState } from '@/services/storeAccess';
import { DocumentTypes } from '@/state/document/documentEnums';
import { FolderSubscriptionAction, FolderType } from '@/state/folder/folderEnums';
import { addFolderToList, updateFoldersData } from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { FolderData } from '@/state/records';
import { renderFolderDeleted } from './FolderDeleted';
import { isInSelectedWorkspace } from './selectedWorkspace';

export type LiveFolder = FolderData & { belongsTo?: { type: string; workspaceId?: string | null } | null };

const listOfOwner: Partial<Record<string, FolderType>> = {
  [DocumentTypes.Personal]: FolderType.MyFolder,
  [DocumentTypes.Organization]: FolderType.ZuravaFolder,
  [DocumentTypes.OrganizationTeam]: FolderType.TeamFolder,
};

const findList = ({ belongsTo }: LiveFolder) => listOfOwner[belongsTo?.type ?? ''];

export function addCreatedFolder(folder: LiveFolder) {
  if (!isInSelectedWorkspace(folder.belongsTo)) {
    return;
  }
  dispatch(addFolderToList({ folder, folderType: findList(folder) ?? FolderType.MyFolder }));
  if (NavigationService.checkMatchScreen(RouteName.MOVE_DOCUMENTS)) {
    dispatch(addFolderToList({ folder, folderType: FolderType.MoveFolder }));
  }
}

function changeInfo(folder: LiveFolder, folderType: FolderType) {
  dispatch(updateFoldersData({ type: 'update', folder, folderType, behavior: 'update' }));
  dispatch(updateFoldersData({ type: 'update', folder, folderType: FolderType.StarredFolder, behavior: 'update' }));
}

function changeStar(folder: LiveFolder, folderType: FolderType) {
  dispatch(updateFoldersData({ type: 'update', folder, folderType, behavior: 'star' }));
  const userId = getState().authentication.currentUser._id;
  const isStarred = Boolean(userId && folder.listUserStar?.includes(userId));
  if (!isStarred || isInSelectedWorkspace(folder.belongsTo)) {
    const type = isStarred ? 'add' : 'delete';
    dispatch(updateFoldersData({ type, folder, folderType: FolderType.StarredFolder, behavior: 'star' }));
  }
}

function removeFolder(folder: LiveFolder, folderType: FolderType) {
  const { folderSelected } = getState().folder;
  const screen = NavigationService.getCurrentRouteName();
  if (folder._id === folderSelected._id) {
    if (screen === RouteName.VIEWER || screen === RouteName.DOCUMENT_LOADING) {
      ModalReloadViewerService.open();
    }
    if (screen === RouteName.FOLDER_DOCUMENT_LIST) {
      AlertService.show({
        contentCustom: renderFolderDeleted(folderSelected.name),
        isDisableBackdrop: true,
        onPressNo: NavigationService.goBack,
      });
    }
  }
  dispatch(updateFoldersData({ type: 'delete', folder, folderType, behavior: 'delete' }));
}

const changes: Partial<Record<string, (folder: LiveFolder, folderType: FolderType) => void>> = {
  [FolderSubscriptionAction.SUB_UPDATE_FOLDER_INFO_EVENT]: changeInfo,
  [FolderSubscriptionAction.SUB_UPDATE_STARRED_FOLDER_EVENT]: changeStar,
  [FolderSubscriptionAction.SUB_DELETE_FOLDER_EVENT]: removeFolder,
};

export const changeFolder = (folder: LiveFolder, event: string) =>
  changes[event]?.(folder, findList(folder) ?? FolderType.SearchFolder);
