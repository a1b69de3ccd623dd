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

/** Each is 0 or 1. `sortBy`: date or name; `orderDate`: newest or oldest first; `orderName`: A to Z or Z to A. */
export interface FilterFolder {
  sortBy: number;
  orderDate: number;
  orderName: number;
}

export interface FolderState {
  /** Undefined until a folder list is first requested. Screens treat that as loading. */
  loadingFolder?: boolean;
  loadingRefreshFolder: boolean;
  /** Null until the documents of a newly opened folder are requested. */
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
  /** The open folder. Without `_id`, none is open. */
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
