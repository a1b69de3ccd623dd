/*
 * Requests the folders for the current tab, from the organization or from the user's personal
 * folders, depending on the workspace. It only dispatches; the result arrives through the store.
 */
import { useCallback } from 'react';
import { useStore } from 'react-redux';
import { getCurrentOrgUser, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { FetchType } from '@/state/document/documentEnums';
import { SortStrategy } from '@/state/folder/folderEnums';
import { getOrganizationFolders, getPersonalFolders } from '@/state/folder/folderSlice';
import { getTabFolderType, hasTabFolders } from '@/state/home/homeSelectors';
import type { RootState } from '@/state/rootReducer';

const newestFirst = { createdAt: SortStrategy.DESC };

/** Loads the folders that belong to the current tab's documents. */
export function useDocumentFolder() {
  const store = useStore<RootState>();

  const onRefresh = useCallback(
    /** Pass null as `fetchBehavior` to load without placeholders. */
    (searchKey?: string, fetchBehavior: FetchType | null = FetchType.Fetch, orgId?: string) => {
      // Read at the time of the call, so `onRefresh` uses the current tab and team while keeping
      // its identity for as long as the store is the same.
      const state = store.getState();
      if (!hasTabFolders(state)) return;
      const { _id: workspaceId, isPersonal } = getCurrentOrgUser(state);
      // Null has to become undefined here: passing undefined as the argument would select the
      // default, Fetch.
      const request = {
        sortOptions: newestFirst,
        folderType: getTabFolderType(state),
        searchKey,
        fetchBehavior: fetchBehavior ?? undefined,
      };
      if (!isPersonal) {
        const teamId = getTeamSelected(state)?._id;
        // A given `orgId` takes precedence over the current workspace. Without a selected team,
        // `teamId` is undefined.
        store.dispatch(getOrganizationFolders({ ...request, orgId: orgId ?? workspaceId, teamId }));
      } else {
        store.dispatch(getPersonalFolders(request));
      }
    },
    [store],
  );

  return { onRefresh };
}
