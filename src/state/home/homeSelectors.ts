import { DocType, DocumentFilterTypes } from '../document/documentEnums';
import { FolderType } from '../folder/folderEnums';
import type { RootState } from '../rootReducer';

const myLists = { documents: DocType.MyDocs, folders: FolderType.MyFolder };

const lists: Record<DocumentFilterTypes, { documents: DocType; folders: FolderType }> = {
  [DocumentFilterTypes.MyDocument]: myLists,
  [DocumentFilterTypes.Shared]: { documents: DocType.SharedDocs, folders: FolderType.SharedFolder },
  [DocumentFilterTypes.Zurava]: { documents: DocType.ZuravaDocs, folders: FolderType.ZuravaFolder },
  [DocumentFilterTypes.Team]: { documents: DocType.TeamDocs, folders: FolderType.TeamFolder },
  [DocumentFilterTypes.Starred]: { documents: DocType.StarredDocs, folders: FolderType.StarredFolder },
  [DocumentFilterTypes.Folder]: myLists,
};

export const getTab = ({ home }: RootState) => home.tab;
export const getLayout = ({ home }: RootState) => home.layout;
export const getIsMultipleMode = ({ home }: RootState) => home.isMultipleMode;
export const getSelected = ({ home }: RootState) => home.selected;

/** The keys under which the tab's documents and folders lie. */
export const getTabDocType = ({ home }: RootState) => lists[home.tab].documents;
export const getTabFolderType = ({ home }: RootState) => lists[home.tab].folders;

export const getTabDocuments = (state: RootState) => state.document[getTabDocType(state)].documents;
export const getTabFolders = (state: RootState) => state.folder[getTabFolderType(state)].folders;
