/*
 * Computes the next folder state when documents of the open folder, or its search results, are
 * loaded, added, removed, starred or renamed. Both lists have the same shape and sit in
 * `FolderState` under the keys that `FolderDocType` holds. Apart from storing a page and resetting
 * the search, the changes go through `changeDocuments`, which edits one list per call, so a change
 * to both lists chains two calls.
 */
import { copyPlainData } from '../copyPlainData';
import { FetchType } from '../document/documentEnums';
import { type DocumentRename, withDocuments } from '../document/documentListChanges';
import {
  appendPage,
  changeRecord,
  hasRecord,
  mergeIntoRecord,
  prependRecord,
  removeRecord,
  removeRecords,
  renameKeepingExtension,
  withStar,
} from '../document/recordList';
import type { DocumentData } from '../records';
import { FolderDocType } from './folderEnums';
import { emptyFolderDocs, type FolderState } from './folderState';

interface FolderDocumentPage {
  input: DocumentData[];
  cursor: string;
  hasNextPage: boolean;
  fetchBehavior: FetchType;
  searchKey?: string;
  folderDocType: FolderDocType;
}

interface FolderDocUpdate {
  type: 'add' | 'delete' | 'update';
  document?: Partial<DocumentData>;
  documentId?: string;
}

/**
 * Returns the same state object when `change` hands back the very array it was given. `change`
 * must therefore build a new array for an edit: one mutated in place would count as unchanged.
 */
const changeDocuments = (
  state: FolderState,
  list: FolderDocType,
  change: (documents: DocumentData[]) => DocumentData[],
): FolderState => {
  const documents = change(state[list].documents);
  return documents === state[list].documents ? state : { ...state, [list]: withDocuments(state[list], documents) };
};

const removeDocuments = (state: FolderState, documentIds: string[]) =>
  changeDocuments(state, FolderDocType.FolderDocs, (documents) => removeRecords(documents, documentIds));

export const folderDocumentChanges = {
  getDocumentsInFolderSuccess(state: FolderState, page: FolderDocumentPage): FolderState {
    const { cursor, hasNextPage, searchKey, folderDocType } = page;
    const list = state[folderDocType];
    // Only `FetchMore` builds on the stored documents. Another fetch type starts from an empty
    // list, so its page replaces them.
    const earlier = page.fetchBehavior === FetchType.FetchMore ? list.documents : [];
    // With `b` stored, a further page of `b` and `c` gives `b`, `c`, without a second `b`.
    const documents = appendPage(earlier, page.input);
    return {
      ...state,
      [folderDocType]: { documents, cursor, hasNextPage, searchKey: searchKey || list.searchKey, hasFirstLoaded: true },
    };
  },

  updateFolderDoc(state: FolderState, { type, document, documentId }: FolderDocUpdate): FolderState {
    const id = document?._id ?? documentId;
    // An add without `_id` matches none of the branches and ends at the unchanged state. The
    // search results don't receive added documents.
    if (type === 'add' && document?._id) {
      const added = copyPlainData(document) as DocumentData;
      return changeDocuments(state, FolderDocType.FolderDocs, (documents) =>
        hasRecord(documents, id) ? documents : prependRecord(documents, added),
      );
    }
    if (type === 'delete') {
      const changed = changeDocuments(state, FolderDocType.FolderDocs, (documents) => removeRecord(documents, id));
      return changeDocuments(changed, FolderDocType.FolderSearchDocs, (documents) =>
        removeRecord(documents, documentId),
      );
    }
    if (type === 'update' && document) {
      // Used for both lists below. The inner call's result is the state for the outer call, so
      // neither edit is lost.
      const merge = (documents: DocumentData[]) => mergeIntoRecord(documents, id, copyPlainData(document));
      return changeDocuments(
        changeDocuments(state, FolderDocType.FolderDocs, merge),
        FolderDocType.FolderSearchDocs,
        merge,
      );
    }
    return state;
  },

  updateFolderDocStarLocal(
    state: FolderState,
    { clientId, documentId, isStarred }: { clientId: string; documentId: string; isStarred?: boolean },
  ): FolderState {
    const changeStar = (documents: DocumentData[]) =>
      changeRecord(documents, documentId, (document) => withStar(document, clientId, isStarred));
    const changed = changeDocuments(state, FolderDocType.FolderDocs, changeStar);
    // Without a search key the search results are left alone. The key can be read from the old
    // `state` because the first change touches only `folderDocs`.
    return state.folderSearchDocs.searchKey
      ? changeDocuments(changed, FolderDocType.FolderSearchDocs, changeStar)
      : changed;
  },

  removeDocsList: removeDocuments,
  removeDocumentsFormTeamDocsFolder: removeDocuments,

  renameDocumentFolderStart(state: FolderState, { documentId, newDocumentName, docType }: DocumentRename): FolderState {
    // `docType` only decides whether to rename at all; the lists to edit are fixed.
    if (!docType) return state;
    const rename = (documents: DocumentData[]) =>
      changeRecord(documents, documentId, (document) => renameKeepingExtension(document, newDocumentName));
    return changeDocuments(
      changeDocuments(state, FolderDocType.FolderDocs, rename),
      FolderDocType.FolderSearchDocs,
      rename,
    );
  },

  // Drops the search key along with the results. Otherwise `getDocumentsInFolderSuccess` would
  // carry the old key over to a page that comes without one.
  resetSearchDocs: (state: FolderState): FolderState => ({ ...state, folderSearchDocs: emptyFolderDocs }),
};
