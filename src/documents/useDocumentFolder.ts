import { useCallback, useContext } from 'react';
import { getCurrentOrgUser, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes, FetchType } from '@/state/document/documentEnums';
import { SortStrategy } from '@/state/folder/folderEnums';
import { getOrganizationFolders, getPersonalFolders } from '@/state/folder/folderSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { GlobalContext } from '@/ui/globalContext';

const newestFirst = { createdAt: SortStrategy.DESC };

/** Loads the folders that belong to the current tab's documents. */
export function useDocumentFolder() {
  const dispatch = useAppDispatch();
  const { _id: workspaceId, isPersonal } = useAppSelector(getCurrentOrgUser);
  const teamId = useAppSelector(getTeamSelected)?._id;
  const { currentDocType, getFolderType: folderType } = useContext(GlobalContext);

  const onRefresh = useCallback(
    /** With null in place of a behaviour no placeholders show. */
    (searchKey?: string, fetchBehavior: FetchType | null = FetchType.Fetch, orgId?: string) => {
      const request = { sortOptions: newestFirst, folderType, searchKey, fetchBehavior: fetchBehavior ?? undefined };
      if (!isPersonal) {
        dispatch(getOrganizationFolders({ ...request, orgId: orgId ?? workspaceId, teamId }));
      } else if (currentDocType === DocumentFilterTypes.MyDocument) {
        dispatch(getPersonalFolders(request));
      }
    },
    [dispatch, isPersonal, workspaceId, teamId, currentDocType, folderType],
  );

  return { onRefresh };
}
