/*
 * Maps each Home tab to the keys of its lists in the document and folder slices. The `Record` type
 * makes a new tab fail to compile until it has an entry.
 */
import { DocType, DocumentFilterTypes } from '../document/documentEnums';
import { FolderType } from '../folder/folderEnums';

/**
 * Shared by the `MyDocument` and `Folder` tabs, so both show the same lists.
 */
const myLists = { documents: DocType.MyDocs, folders: FolderType.MyFolder };

/** State keys of each tab's documents and folders. */
export const tabLists: Record<DocumentFilterTypes, { documents: DocType; folders: FolderType }> = {
  [DocumentFilterTypes.MyDocument]: myLists,
  [DocumentFilterTypes.Shared]: { documents: DocType.SharedDocs, folders: FolderType.SharedFolder },
  [DocumentFilterTypes.Zurava]: { documents: DocType.ZuravaDocs, folders: FolderType.ZuravaFolder },
  [DocumentFilterTypes.Team]: { documents: DocType.TeamDocs, folders: FolderType.TeamFolder },
  [DocumentFilterTypes.Starred]: { documents: DocType.StarredDocs, folders: FolderType.StarredFolder },
  [DocumentFilterTypes.Folder]: myLists,
};
