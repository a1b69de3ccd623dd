import { setLoadingDocsFolder, updateFolderInfo } from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { FolderData } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';

/** Every way into a folder: its screen starts on placeholders, never on the documents of the folder before. */
export function useOpenFolder() {
  const dispatch = useAppDispatch();
  return (folder: FolderData) => {
    dispatch(setLoadingDocsFolder(null));
    dispatch(updateFolderInfo(folder));
    NavigationService.navigate(RouteName.FOLDER_DOCUMENT_LIST, { folderId: folder._id, folderName: folder.name });
  };
}
