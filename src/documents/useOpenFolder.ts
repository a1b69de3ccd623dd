import { setLoadingDocsFolder, updateFolderInfo } from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { FolderData } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';

/** Opens a folder with placeholders, so that it never shows the previous folder's documents. */
export function useOpenFolder() {
  const dispatch = useAppDispatch();
  return (folder: FolderData) => {
    dispatch(setLoadingDocsFolder(null));
    dispatch(updateFolderInfo(folder));
    NavigationService.navigate(RouteName.FOLDER_DOCUMENT_LIST, { folderId: folder._id, folderName: folder.name });
  };
}
