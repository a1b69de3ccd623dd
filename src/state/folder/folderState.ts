import type { DocumentData, FolderData } from '../records';

export interface FoldersData {
  hasFirstLoaded: boolean;
  folders: FolderData[];
}

export interface FolderDocs {
  documents: DocumentData[];
  cursor: string;
  hasNextPage: boolean;
  searchKey: string;
  hasFirstLoaded: boolean;
}

/** Each 0 or 1: by date or name, newest or oldest, A to Z or Z to A. */
export interface FilterFolder {
  sortBy: number;
  orderDate: number;
  orderName: number;
}

export interface FolderState {
  /** Unset until the first folder list was asked for; screens treat that as loading. */
  loadingFolder?: boolean;
  loadingRefreshFolder: boolean;
  /** Null while the folder being opened has not asked for its documents. */
  loadingDocsFolder: boolean | null;
  loadingRefreshDocsFolder: boolean;
  loadingDocsFolderFetchMore: boolean;
  filterFolder: FilterFolder;
  myFolders: FoldersData;
  starredFolders: FoldersData;
  sharedFolders: FoldersData;
  searchFolders: FoldersData;
  teamFolders: FoldersData;
  moveFolders: FoldersData;
  zuravaFolders: FoldersData;
  /** The open folder; without an _id there is none. */
  folderSelected: Partial<FolderData>;
  folderDocs: FolderDocs;
  folderSearchDocs: FolderDocs;
}

const noFolders: FoldersData = { hasFirstLoaded: false, folders: [] };

export const emptyFolderDocs: FolderDocs = {
  documents: [],
  cursor: '',
  hasNextPage: false,
  searchKey: '',
  hasFirstLoaded: false,
};

export const initialState: FolderState = {
  loadingFolder: undefined,
  loadingRefreshFolder: false,
  loadingDocsFolder: null,
  loadingRefreshDocsFolder: false,
  loadingDocsFolderFetchMore: false,
  filterFolder: { sortBy: 0, orderDate: 0, orderName: 0 },
  myFolders: noFolders,
  starredFolders: noFolders,
  sharedFolders: noFolders,
  searchFolders: noFolders,
  teamFolders: noFolders,
  moveFolders: noFolders,
  zuravaFolders: noFolders,
  folderSelected: {},
  folderDocs: emptyFolderDocs,
  folderSearchDocs: emptyFolderDocs,
};
