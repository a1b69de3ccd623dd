/*
 * Builds the entries of a folder's action sheet. The owner type is derived from the folder's
 * belongsTo and feeds a FolderPermissions object, which decides whether Edit and Delete are
 * enabled; Folder Info and the star need no permission here. Deletion takes one step more than the
 * others: the entry opens a confirmation, and deleteFolder is dispatched from its answer.
 */
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { CreateFolderService } from '@/services/dialogs/createFolderService';
import { FolderPermissions } from '@/services/folderPermissions';
import { getCurrentUserId, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { FolderOwnerType, FolderPermission, IFolderType } from '@/state/folder/folderEnums';
import { deleteFolder, starFolder } from '@/state/folder/folderSlice';
import { getTab } from '@/state/home/homeSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { FolderData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import type { SelectorItemData } from '@/ui/components/SelectorItem';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { notifyLabel } from './removalMessages';

/**
 * Partial makes a lookup possibly undefined, so the compiler insists on the fallback in
 * ownerTypeOf.
 */
const ownerTypes: Partial<Record<string, FolderOwnerType>> = {
  [IFolderType.Organization]: FolderOwnerType.ORGANIZATION,
  [IFolderType.OrganizationTeam]: FolderOwnerType.TEAM,
};

/**
 * The type is lowered before the lookup, so its case does not matter. A folder without belongsTo,
 * or with a type not listed above, is treated as PERSONAL.
 */
const ownerTypeOf = ({ belongsTo }: FolderData) =>
  ownerTypes[belongsTo?.type?.toLowerCase() ?? ''] ?? FolderOwnerType.PERSONAL;

/** Returns the entries of a folder's action sheet. */
export function useFolderActions(folder: FolderData, close: BottomSheetHandle['close']): SelectorItemData[] {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId) ?? '';
  const organization = useAppSelector(getOrgSelect)?.organization;
  const currentDocType = useAppSelector(getTab);
  const permissions = new FolderPermissions({ type: ownerTypeOf(folder), folder });
  const canEdit = permissions.hasPermission(FolderPermission.EDIT);
  // A folder without a list of stars counts as not starred.
  const isStarred = !!folder.listUserStar?.includes(userId);

  const toggleStar = () => {
    // Sends the state wanted after the press: true for a folder that the user has not starred yet.
    dispatch(starFolder({ folderId: folder._id, isStarred: !isStarred }));
    close();
  };

  const confirmDeletion = () => {
    // The returned promise is dropped on purpose, since onPressYes does the work. The checkbox is
    // offered just on the Zurava tab with an organization selected; its label is computed in any
    // case. A folder without a name gives "delete this folder?".
    void ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      title: `Are you sure you want to delete ${folder.name ?? 'this'} folder?`,
      content: 'Your collaborators can no longer access this folder. This action cannot be undone.',
      labelButtonYes: 'Delete',
      labelButtonNo: 'Cancel',
      checkBox: currentDocType === DocumentFilterTypes.Zurava && !!organization,
      contentCheckbox: notifyLabel(organization),
      // isNotify is the answer from the dialog. The folder and the tab are those of the render in
      // which the entry was pressed, even if the store changes while the dialog is open.
      onPressYes: (isNotify) => dispatch(deleteFolder({ folder, isNotify, currentDocType })),
    });
  };

  // The info screen receives just the id, while the edit dialog below is given the whole folder.
  const openInfo = () => NavigationService.navigate(RouteName.FOLDER_INFO, { folderId: folder._id });
  const edit = () => CreateFolderService.open({ selectFolder: folder });

  // Entries that the user may not use stay in the list with `disable` set, so the number and order
  // of rows are the same for every folder.
  return [
    {
      id: 'info',
      title: 'Folder Info',
      icon: 'basic-folder',
      line: canEdit,
      onPress: () => close(openInfo),
    },
    {
      id: 'edit',
      title: 'Edit',
      icon: 'basic-edit',
      iconSize: 20,
      disable: !canEdit,
      onPress: () => close(edit),
    },
    {
      id: 'star',
      title: isStarred ? 'Unstar' : 'Star',
      icon: isStarred ? 'basic-star' : 'basic-starred',
      iconColor: Colors.NEUTRAL_60,
      line: canEdit,
      onPress: toggleStar,
    },
    {
      id: 'delete',
      title: 'Delete',
      icon: 'basic-trash',
      disable: !permissions.hasPermission(FolderPermission.DELETE),
      // Passed to close and not called directly, so that the sheet decides when the confirmation
      // comes up.
      onPress: () => close(confirmDeletion),
    },
  ];
}
