/*
 * Lets the user choose how the folders of the current tab are sorted. The choice starts from the
 * one in the store and is edited locally. Applying it saves it, reloads the folders in the new
 * order and goes back; leaving without applying discards it. The table of sort keys ties together
 * the labels, the stored indexes and the options sent to the server.
 */
import { useState } from 'react';
import { getCurrentOrgUser, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { FetchType, FilterType } from '@/state/document/documentEnums';
import { SortStrategy } from '@/state/folder/folderEnums';
import { getFolderState } from '@/state/folder/folderSelectors';
import {
  type FolderSortOptions,
  getOrganizationFolders,
  getPersonalFolders,
  updateFilterFolder,
} from '@/state/folder/folderSlice';
import type { FilterFolder } from '@/state/folder/folderState';
import { getTabFolderType } from '@/state/home/homeSelectors';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';

const { ASC, DESC } = SortStrategy;

/** Sort keys, each with its two directions. `FilterFolder.sortBy` is an index of this list. */
export const sortKeys = [
  {
    title: FilterType.DateCreated,
    orderField: 'orderDate',
    orders: ['Newest', 'Oldest'],
    options: [{ createdAt: DESC }, { createdAt: ASC }],
  },
  { title: FilterType.Name, orderField: 'orderName', orders: ['A-Z', 'Z-A'], options: [{ name: ASC }, { name: DESC }] },
] as const satisfies {
  title: FilterType;
  /**
   * Names the field that keeps the direction for this key, so each key remembers its own.
   */
  orderField: keyof FilterFolder;
  /**
   * Runs parallel to `options`: one index, 0 or 1, selects both the label and what is sent.
   */
  orders: string[];
  options: FolderSortOptions[];
}[];

/**
 * For `{ sortBy: 1, orderDate: 0, orderName: 1 }` the key is the name and its direction is 1,
 * which gives `{ name: DESC }`. The date direction is ignored.
 */
export const sortOptionsOf = (choice: FilterFolder): FolderSortOptions => {
  const { options, orderField } = sortKeys[choice.sortBy];
  return options[choice[orderField]];
};

/**
 * Corresponds to the newest folders first.
 */
const firstChoice: FilterFolder = { sortBy: 0, orderDate: 0, orderName: 0 };

/** Keeps the choice in local state until the user applies it. */
export function useFilterFolder() {
  const goBack = useGoBack();
  const dispatch = useAppDispatch();
  const { _id: workspaceId, isPersonal } = useAppSelector(getCurrentOrgUser);
  const teamId = useAppSelector(getTeamSelected)?._id;
  const folderType = useAppSelector(getTabFolderType);
  // The store provides just the initial value. Later changes there don't replace what the user is
  // choosing.
  const [choice, setChoice] = useState(useAppSelector(getFolderState).filterFolder);
  const sortKey = sortKeys[choice.sortBy];
  const order = choice[sortKey.orderField];

  const apply = () => {
    dispatch(updateFilterFolder(choice));
    // `Fetch` makes the saga set the loading flag of the folder list.
    const request = { sortOptions: sortOptionsOf(choice), folderType, fetchBehavior: FetchType.Fetch };
    dispatch(
      isPersonal ? getPersonalFolders(request) : getOrganizationFolders({ ...request, orgId: workspaceId, teamId }),
    );
    goBack();
  };

  return {
    sortBy: choice.sortBy,
    orders: sortKey.orders,
    order,
    // Keeps both directions, so returning to a key brings back its earlier order.
    chooseSortKey: (sortBy: number) => setChoice({ ...choice, sortBy }),
    chooseOrder: (chosen: number) => setChoice({ ...choice, [sortKey.orderField]: chosen }),
    // Changes the local choice only; the list stays as it is until `apply`.
    reset: () => setChoice(firstChoice),
    apply,
  };
}
