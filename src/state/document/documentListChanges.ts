/*
 * Computes the next document state when the document lists change: pages arriving from the server,
 * live updates, uploads, renames, stars and removals. Edits to stored documents run through
 * changeInLists, which applies one function to the documents of the chosen lists and rebuilds a
 * list only if that function returned a different array. withDocuments then decides whether an
 * emptied list still counts as loaded. A DocType value is also the property name of its list in
 * the state, so lists are looked up directly by it. Renames and thumbnails are passed on to
 * changeRecords as well, so that document details follow the lists.
 */
import { copyPlainData } from '../copyPlainData';
import type { DocumentData } from '../records';
import { timeOf } from '../timeOf';
import { changeRecords } from './documentDetailChanges';
import { DocType, FetchType } from './documentEnums';
import { type DocsList, type DocumentState, initialState } from './documentState';
import { getRenamedFilename } from './fileNameExtension';
import {
  appendPage,
  changeRecord,
  insertByLastAccess,
  mergeIntoRecord,
  prependRecord,
  removeRecord,
  removeRecords,
  renameKeepingExtension,
  withStar,
} from './recordList';

export interface DocumentPage {
  input: DocumentData[];
  cursor: string;
  hasNextPage: boolean;
  /**
   * FetchMore appends to the stored documents. Both other values replace them.
   */
  fetchBehavior: FetchType;
  /**
   * Ignored if `searchKey` is not empty, because the page then goes to the search results.
   */
  docType: DocType;
  searchKey?: string;
}

/**
 * `params._id` takes precedence over `docId`. An "add" without `params._id` and an "update"
 * without `params` leave the state as it is.
 */
interface DocsListUpdate {
  type: 'add' | 'delete' | 'update';
  params?: Partial<DocumentData>;
  docType: DocType;
  docId?: string;
  /** Only "star" has an effect: a document removed from Starred stays in the search results. */
  behavior?: 'add' | 'delete' | 'update' | 'star';
}

export interface DocumentRename {
  documentId: string;
  /** Without its extension. */
  newDocumentName: string;
  /**
   * Without it, renameDocumentStart changes nothing, not even the document detail.
   */
  docType?: DocType;
  mimeType?: string;
}

/**
 * Sets the documents of a list. If it becomes empty but the server has more, it counts as not loaded, so that the first
 * page is fetched again.
 */
export const withDocuments = <List extends Pick<DocsList, 'documents' | 'hasNextPage' | 'hasFirstLoaded'>>(
  list: List,
  documents: DocumentData[],
): List => ({
  ...list,
  documents,
  hasFirstLoaded: list.hasFirstLoaded && (documents.length > 0 || !list.hasNextPage),
});

/** Applies a change to several lists. A list that is named twice is only changed once. */
function changeInLists(
  state: DocumentState,
  docTypes: DocType[],
  change: (documents: DocumentData[]) => DocumentData[],
): DocumentState {
  // Each change starts from the original `state`, not from an earlier result. If searchDocs is
  // named twice, a star is therefore toggled twice from the same documents and the second result
  // replaces the first, instead of undoing it.
  const changedLists: Partial<Record<DocType, DocsList>> = {};
  for (const docType of docTypes) {
    const documents = change(state[docType].documents);
    if (documents !== state[docType].documents) changedLists[docType] = withDocuments(state[docType], documents);
  }
  // Lists are compared by reference, so `change` must return the same array if it has nothing to
  // do. The same state object is then returned too.
  return Object.keys(changedLists).length > 0 ? { ...state, ...changedLists } : state;
}

const changeDocuments = (
  state: DocumentState,
  docType: DocType,
  change: (documents: DocumentData[]) => DocumentData[],
) => changeInLists(state, [docType], change);

const moveToTop = (documents: DocumentData[], id: string) => {
  const opened = documents.find(({ _id }) => _id === id);
  // Returning the same array tells changeInLists that nothing changed. Past this line the list has
  // at least one document, so `documents[0]` exists.
  if (!opened) return documents;
  // Later than the first document even with a slow clock, because Starred is sorted by this date.
  const lastAccess = String(Math.max(Date.now(), timeOf(documents[0].lastAccess)));
  return [{ ...opened, lastAccess }, ...documents.filter(({ _id }) => _id !== id)];
};

/**
 * Clears only the flag. The documents and the cursor stay until a first page replaces them.
 */
const markForRefetch = <List extends DocsList>(list: List): List => ({ ...list, hasFirstLoaded: false });

export const documentListChanges = {
  // Sets `hasFirstLoaded` itself instead of using withDocuments, so an empty page also counts as
  // loaded, even if more pages follow.
  setDocsList(state: DocumentState, page: DocumentPage): DocumentState {
    const { cursor, hasNextPage, searchKey } = page;
    const docType = searchKey ? DocType.SearchDocs : page.docType;
    const list = state[docType];
    // A first page replaces the old list, which may belong to another team or workspace.
    const earlier = page.fetchBehavior === FetchType.FetchMore ? list.documents : [];
    // A document that is already stored wins over its copy in the page: [a, b] followed by [b, c,
    // c] becomes [a, b, c] with the earlier b.
    const documents = appendPage(earlier, page.input);
    return {
      ...state,
      [docType]: { ...list, ...(searchKey && { searchKey }), documents, cursor, hasNextPage, hasFirstLoaded: true },
    };
  },

  updateDocsList(state: DocumentState, { type, params, docType, docId, behavior }: DocsListUpdate): DocumentState {
    const id = params?._id ?? docId;
    if (type === 'add' && params?._id) {
      const added = copyPlainData(params) as DocumentData;
      // Starred is sorted by last access, so the document is inserted there instead of at the top.
      const put = docType === DocType.StarredDocs ? insertByLastAccess : prependRecord;
      return changeDocuments(state, docType, (documents) => put(documents, added));
    }
    if (type === 'delete') {
      // Removing a star does not remove the document itself, so only the named list loses it.
      const lists = behavior === 'star' ? [docType] : [docType, DocType.SearchDocs];
      return changeInLists(state, lists, (documents) => removeRecord(documents, id));
    }
    if (type === 'update' && params) {
      const fields = copyPlainData(params);
      // Starred is only updated if it is the named list.
      const lists = [docType, DocType.SearchDocs, DocType.SharedDocs];
      return changeInLists(state, lists, (documents) => mergeIntoRecord(documents, id, fields));
    }
    return state;
  },

  addDocsListAfterUpload(
    state: DocumentState,
    { docs, docType }: { docs: DocumentData[]; docType: DocType },
  ): DocumentState {
    // Goes from the last document to the first, because each one is put on top. Adding [c, a] to
    // [a, b] gives [a, b] and then [c, a, b], which keeps the order of the upload.
    return changeDocuments(state, docType, (documents) =>
      docs.reduceRight((list, document) => prependRecord(list, copyPlainData(document)), documents),
    );
  },

  removeDocumentsFromList(
    state: DocumentState,
    { documentIds, docType }: { documentIds: string[]; docType: DocType },
  ): DocumentState {
    const lists = [docType, DocType.SearchDocs, DocType.StarredDocs];
    return changeInLists(state, lists, (documents) => removeRecords(documents, documentIds));
  },

  moveToTopDocsList(state: DocumentState, documentId: string): DocumentState {
    return changeInLists(state, [DocType.MyDocs, DocType.StarredDocs], (documents) => moveToTop(documents, documentId));
  },

  // The search results are left out and keep their flag.
  resetFirstLoading(state: DocumentState): DocumentState {
    return {
      ...state,
      myDocs: markForRefetch(state.myDocs),
      starredDocs: markForRefetch(state.starredDocs),
      sharedDocs: markForRefetch(state.sharedDocs),
      zuravaDocs: markForRefetch(state.zuravaDocs),
      teamDocs: markForRefetch(state.teamDocs),
    };
  },

  resetSearchDocument(state: DocumentState): DocumentState {
    return { ...state, searchDocs: initialState.searchDocs };
  },

  // Replaces the whole list instead of adding to it. `hasFirstLoaded` keeps its value, as the new
  // list is not empty.
  addFirstDocumentToPersonalList(state: DocumentState, document: DocumentData): DocumentState {
    return changeDocuments(state, DocType.MyDocs, () => [copyPlainData(document)]);
  },

  updateDocumentStarLocal(
    state: DocumentState,
    {
      clientId,
      documentId,
      docType,
      isStarred,
    }: { clientId: string; documentId: string; docType?: DocType; isStarred?: boolean },
  ): DocumentState {
    // The Starred list is changed by the live update that follows.
    const lists = docType ? [docType, DocType.SearchDocs] : [DocType.SearchDocs];
    // Without `isStarred` the star is toggled, so applying the same change twice restores it.
    return changeInLists(state, lists, (documents) =>
      changeRecord(documents, documentId, (document) => withStar(document, clientId, isStarred)),
    );
  },

  renameDocumentStart(state: DocumentState, { documentId, newDocumentName, docType }: DocumentRename): DocumentState {
    if (!docType) return state;
    const lists = [docType, DocType.StarredDocs, DocType.SearchDocs];
    const changed = changeInLists(state, lists, (documents) =>
      changeRecord(documents, documentId, (document) => renameKeepingExtension(document, newDocumentName)),
    );
    // The detail takes its extension from the MIME type, while the list records keep the one in
    // their current name.
    return changeRecords(changed, documentId, (detail) => ({
      ...detail,
      name: getRenamedFilename(newDocumentName, detail.mimeType),
    }));
  },

  updateDocumentThumbnail(
    state: DocumentState,
    { documentId, thumbnailUrl }: { documentId: string; thumbnailUrl?: string },
  ): DocumentState {
    // Without a URL the present thumbnail is kept.
    if (!thumbnailUrl) return state;
    const changed = changeInLists(state, Object.values(DocType), (documents) =>
      mergeIntoRecord(documents, documentId, { thumbnail: thumbnailUrl }),
    );
    return changeRecords(changed, documentId, (detail) => ({ ...detail, thumbnail: thumbnailUrl }));
  },
};
