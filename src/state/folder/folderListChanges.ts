/*
 * Computes the next folder state when folder lists are loaded, edited, starred or reset, and when
 * another folder is opened. One folder can be in several lists at once, such as My folders,
 * Starred and the search results, so an edit names the lists it concerns and `changeFolders`
 * applies it to them in one step. Loading and resetting replace whole lists or only their
 * `hasFirstLoaded` flag. Folders are matched by `_id`.
 */
import { copyPlainData } from '../copyPlainData';
import { changeRecord, hasRecord, mergeIntoRecord, removeRecord, withStar } from '../document/recordList';
import type { FolderData } from '../records';
import { FolderType } from './folderEnums';
import { emptyFolderDocs, type FilterFolder, type FolderState, type FoldersData, initialState } from './folderState';

interface FoldersUpdate {
  type: 'add' | 'delete' | 'update';
  folder: Partial<FolderData> & Pick<FolderData, '_id'>;
  folderType: FolderType;
  /** Only "star" has an effect: a folder removed from Starred stays in the search results. */
  behavior?: 'add' | 'delete' | 'update' | 'star';
}

/**
 * Runs `change` on each named list and collects the lists that got a new array. If there are none,
 * the same state object is returned. `change` must not mutate its argument, since an edit in place
 * would go unnoticed.
 */
function changeFolders(
  state: FolderState,
  folderTypes: FolderType[],
  change: (folders: FolderData[]) => FolderData[],
): FolderState {
  const changedLists: Partial<Record<FolderType, FoldersData>> = {};
  for (const folderType of folderTypes) {
    // Reads from the original `state`, not from earlier results. A type named twice is therefore
    // computed twice from the same folders, and the second result simply replaces the first.
    const folders = change(state[folderType].folders);
    if (folders !== state[folderType].folders) changedLists[folderType] = { ...state[folderType], folders };
  }
  return Object.keys(changedLists).length > 0 ? { ...state, ...changedLists } : state;
}

/**
 * A folder whose `_id` is already in the list is neither moved nor updated, so the same add can
 * arrive twice without a duplicate.
 */
const addToFront = (state: FolderState, folderType: FolderType, folder: FolderData) =>
  changeFolders(state, [folderType], (folders) =>
    hasRecord(folders, folder._id) ? folders : [copyPlainData(folder), ...folders],
  );

/**
 * Keeps the folders, so they remain available until `setFoldersData` replaces them and raises the
 * flag again.
 */
const markForRefetch = (list: FoldersData): FoldersData => ({ ...list, hasFirstLoaded: false });

export const folderListChanges = {
  setFoldersData(
    state: FolderState,
    { folders, folderType }: { folders: FolderData[]; folderType: FolderType },
  ): FolderState {
    // Replaces the list instead of merging, so folders missing from `folders` disappear from it.
    const list: FoldersData = { folders: copyPlainData(folders), hasFirstLoaded: true };
    return { ...state, [folderType]: list, loadingFolder: false };
  },

  addFolderToList(
    state: FolderState,
    { folder, folderType }: { folder: FolderData; folderType: FolderType },
  ): FolderState {
    return addToFront(state, folderType, folder);
  },

  updateFoldersData(state: FolderState, { type, folder, folderType, behavior }: FoldersUpdate): FolderState {
    switch (type) {
      case 'add':
        return addToFront(state, folderType, folder as FolderData);
      case 'delete': {
        // Starred is included because a deleted folder may be listed there as well. When
        // `folderType` is Starred itself, the list is named twice, which `changeFolders` copes
        // with.
        const lists = [folderType, FolderType.StarredFolder];
        if (behavior !== 'star') lists.push(FolderType.SearchFolder);
        return changeFolders(state, lists, (folders) => removeRecord(folders, folder._id));
      }
      case 'update':
        // Fields missing from the partial `folder` are left to the merge, so callers can send just
        // `_id` and what has changed.
        return changeFolders(state, [folderType, FolderType.SearchFolder], (folders) =>
          mergeIntoRecord(folders, folder._id, copyPlainData(folder)),
        );
      default:
        return state;
    }
  },

  // Without `isStarred`, the star is toggled: a folder without the user's star gets it, and the
  // same call again takes it away.
  updateStarFolderLocal(
    state: FolderState,
    { userId, folderId, isStarred }: { userId: string; folderId: string; isStarred?: boolean },
  ): FolderState {
    const marked = changeFolders(
      state,
      [FolderType.TeamFolder, FolderType.MyFolder, FolderType.SearchFolder],
      (folders) => changeRecord(folders, folderId, (folder) => withStar(folder, userId, isStarred)),
    );
    // A true flag stops here, so this change doesn't add the folder to Starred. Otherwise the
    // folder leaves that list.
    if (isStarred) return marked;
    return changeFolders(marked, [FolderType.StarredFolder], (folders) => removeRecord(folders, folderId));
  },

  /** Puts a folder back into Starred if the server rejects removing its star. */
  restoreStarredFolder(state: FolderState, { folder, index }: { folder: FolderData; index: number }): FolderState {
    // Putting `b` back at index 1 of `a`, `c` gives `a`, `b`, `c`. An index beyond the end appends
    // the folder, and one that is already back is not inserted again.
    return changeFolders(state, [FolderType.StarredFolder], (folders) =>
      hasRecord(folders, folder._id) ? folders : [...folders.slice(0, index), folder, ...folders.slice(index)],
    );
  },

  resetFirstLoadingGetFolder(state: FolderState): FolderState {
    return {
      ...state,
      starredFolders: markForRefetch(state.starredFolders),
      myFolders: markForRefetch(state.myFolders),
      teamFolders: markForRefetch(state.teamFolders),
      zuravaFolders: markForRefetch(state.zuravaFolders),
    };
  },

  resetSearchFolders: (state: FolderState): FolderState => ({ ...state, searchFolders: initialState.searchFolders }),

  // Ignores the current state, so filters, loading flags and the open folder are reset as well.
  resetFolderState: (): FolderState => initialState,

  updateFilterFolder: (state: FolderState, filterFolder: FilterFolder): FolderState => ({ ...state, filterFolder }),

  /** Clears the documents when another folder is opened: the old ones would stay if loading the new ones fails. */
  updateFolderInfo(state: FolderState, folderSelected: Partial<FolderData>): FolderState {
    // Information without an `_id` doesn't count as another folder, so the documents stay.
    const isOther = folderSelected._id !== undefined && folderSelected._id !== state.folderSelected._id;
    const documents = isOther ? { folderDocs: emptyFolderDocs, folderSearchDocs: emptyFolderDocs } : undefined;
    // `folderSelected` is replaced, not merged, so callers must pass each field that should
    // remain. Spreading an undefined `documents` adds nothing.
    return { ...state, folderSelected, ...documents };
  },
};
