/*
 * Computes the next document state for changes to open documents and the people who can access
 * them. A document can be held several times: as `documentDetail`, for the screen in front, and in
 * `viewerDocuments`, under the id of each open viewer. Changes that name a document go through
 * `changeRecords`, which keeps these records in step, while a change of the document in front goes
 * through `withDocumentDetail`, which also drops the people of the previous one. The given state
 * is never modified; each function returns a new state, or the same one if there is nothing to
 * change.
 */
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { mapPageIndexAfter, type PageChange, StoredFile } from '@/xfdf/pageSteps';
import { copyPlainData } from '../copyPlainData';
import type { DocumentData, DocumentMember, FoundUser, PageBookmark, Sharee } from '../records';
import { type DocumentDetail, type DocumentState, initialState } from './documentState';
import { type BookmarkChange, moveBookmarks, withBookmarks } from './pageBookmarks';
import { withStar } from './recordList';

export interface BookmarkUpdate {
  documentId: string;
  bookmarks: BookmarkChange[];
}

/**
 * `isMemberList` tells which of the two lists of people holds the email.
 */
interface UserPermissionChange {
  isMemberList?: boolean;
  email: string;
  role: string;
}

/** Applies a change to all records of a document: that of the screen in front, and those of open viewers. */
export function changeRecords(
  state: DocumentState,
  documentId: string,
  change: (detail: DocumentDetail) => DocumentDetail,
): DocumentState {
  const { documentDetail, viewerDocuments } = state;
  const isMeant = ({ _id }: DocumentDetail) => _id === documentId;
  // Returning the same object tells subscribers that nothing has changed when the document isn't
  // open anywhere.
  if (![documentDetail, ...Object.values(viewerDocuments)].some(isMeant)) return state;
  // Records of other documents keep their references, so comparing them stays cheap.
  const changed = (detail: DocumentDetail) => (isMeant(detail) ? change(detail) : detail);
  return {
    ...state,
    documentDetail: changed(documentDetail),
    viewerDocuments: Object.fromEntries(Object.entries(viewerDocuments).map(([id, detail]) => [id, changed(detail)])),
  };
}

/** Replaces the document of the screen in front. Another one starts without the people of the last. */
const withDocumentDetail = (state: DocumentState, documentDetail: DocumentDetail): DocumentState => ({
  ...state,
  ...(documentDetail._id !== state.documentDetail._id && {
    shareesDocument: [],
    peopleInvitedList: [],
    areShareesLoaded: false,
    requestAccessList: [],
    followingPages: initialState.followingPages,
  }),
  documentDetail,
});

/**
 * The merge is shallow: a nested object or list in `fields` replaces the old one whole.
 */
const mergeIntoRecords = (state: DocumentState, documentId: string, fields: DocumentDetail) =>
  changeRecords(state, documentId, (detail) => ({ ...detail, ...fields }));

/**
 * Changes the first person with exactly this email, and keeps the references of the others. If
 * nobody matches, the same array comes back.
 */
function changePerson<Person extends { email: string }>(people: Person[], email: string, fields: Partial<Person>) {
  const person = people.find((candidate) => candidate.email === email);
  return person ? people.map((other) => (other === person ? { ...person, ...fields } : other)) : people;
}

export const documentDetailChanges = {
  setDocumentDetail(state: DocumentState, detail: DocumentDetail | undefined): DocumentState {
    // An empty detail is ignored rather than clearing the record, which is what
    // `resetDocumentDetail` is for.
    if (!detail || Object.keys(detail).length === 0) return state;
    // In development the store freezes its whole state, and without the copy that would freeze the
    // caller's object too.
    return withDocumentDetail(state, copyPlainData(detail));
  },

  // The id only selects the records and isn't merged into them.
  updateDocumentDetail: (state: DocumentState, { _id, ...fields }: DocumentDetail & { _id: string }): DocumentState =>
    mergeIntoRecords(state, _id, fields),

  /** Applies what may have been changed on another device. Bookmarks depend on the pages, so the viewer updates them. */
  showStoredDocument: (
    state: DocumentState,
    { _id, name, listUserStar, shareSetting }: Partial<DocumentData> & { _id: string },
  ): DocumentState => mergeIntoRecords(state, _id, { name, listUserStar, shareSetting }),

  // The empty record has no id, so leaving a document this way also clears its lists of people and
  // their page positions.
  resetDocumentDetail(state: DocumentState): DocumentState {
    return withDocumentDetail(state, {});
  },

  clearDocumentDetail(state: DocumentState): DocumentState {
    return withDocumentDetail(state, {});
  },

  // Adds the record if the viewer has none yet, and otherwise merges into it. The viewer's id
  // serves as the key and isn't stored in the record. `documentDetail` stays as it is, even if
  // this viewer is in front, until `showViewerDocument` copies the record there.
  updateViewerDocument(
    state: DocumentState,
    { viewerId, ...fields }: DocumentDetail & { viewerId: string },
  ): DocumentState {
    const changed = { ...state.viewerDocuments[viewerId], ...copyPlainData(fields) };
    return { ...state, viewerDocuments: { ...state.viewerDocuments, [viewerId]: changed } };
  },

  /** Called while the viewer is in front, so that other features, such as sharing, work on its document. */
  showViewerDocument: (state: DocumentState, viewerId: string): DocumentState =>
    withDocumentDetail(state, state.viewerDocuments[viewerId] ?? {}),

  closeViewerDocument(state: DocumentState, viewerId: string): DocumentState {
    const { [viewerId]: closed, ...viewerDocuments } = state.viewerDocuments;
    // The next viewer may already show the same document.
    const isOpen = Object.values(viewerDocuments).some(({ _id }) => _id === closed?._id);
    // The record in front is emptied only when the last viewer of its document closes. If v1 and
    // v2 both show document d, closing v1 leaves d in front, and closing v2 then removes it
    // together with its people.
    const isShown = state.documentDetail._id === closed?._id;
    return withDocumentDetail({ ...state, viewerDocuments }, isShown && !isOpen ? {} : state.documentDetail);
  },

  /** Adds the URLs of images to those that are known. */
  setDocumentDetailImageSignedUrls: (
    state: DocumentState,
    { documentId, imageSignedUrls }: { documentId: string; imageSignedUrls: Record<string, string> },
  ): DocumentState =>
    changeRecords(state, documentId, (detail) => ({
      ...detail,
      imageSignedUrls: { ...detail.imageSignedUrls, ...imageSignedUrls },
    })),

  setDocumentEnableGoogleSync: (
    state: DocumentState,
    { documentId, enableGoogleSync }: { documentId: string; enableGoogleSync: boolean },
  ): DocumentState => mergeIntoRecords(state, documentId, { enableGoogleSync }),

  setDocumentDetailAnnotations: (
    state: DocumentState,
    { documentId, newAnnotations }: { documentId: string; newAnnotations: AnnotationItem[] },
  ): DocumentState => mergeIntoRecords(state, documentId, { newAnnotations }),

  updateDocumentStarInViewerLocal: (
    state: DocumentState,
    { clientId, documentId, isStarred }: { clientId: string; documentId: string; isStarred?: boolean },
  ): DocumentState => changeRecords(state, documentId, (detail) => withStar(detail, clientId, isStarred)),

  // Combines the changes with the bookmarks that each record already has, unlike
  // `replaceBookmarks`, which discards those.
  setBookmarks: (state: DocumentState, { documentId, bookmarks }: BookmarkUpdate): DocumentState =>
    changeRecords(state, documentId, (detail) => ({
      ...detail,
      bookmarks: withBookmarks(detail.bookmarks, bookmarks),
    })),

  /** Replaces all bookmarks by those from the server. */
  replaceBookmarks(
    state: DocumentState,
    { documentId, bookmarks }: { documentId: string; bookmarks: PageBookmark[] },
  ): DocumentState {
    // Drops bookmarks with an empty message. A page entry that loses all of its bookmarks stays,
    // with an empty list.
    const kept = bookmarks.map((entry) => ({ ...entry, bookmark: entry.bookmark.filter(({ message }) => message) }));
    // Records hold their bookmarks as JSON text, so the list has to be converted first.
    return mergeIntoRecords(state, documentId, { bookmarks: JSON.stringify(kept) });
  },

  /** Updates a document's bookmarks, page revision and type after its pages have changed. */
  changePagesOfDetail(
    state: DocumentState,
    { documentId, pageChange }: { documentId: string; pageChange: PageChange },
  ): DocumentState {
    // Once the server has replaced its file, the document is a PDF, whatever its original type.
    const isStored = Object.values<string>(StoredFile).includes(pageChange.type);
    // Bookmarks refer to pages by index, so they have to move along with the pages. A change
    // without a revision keeps the old one. When the file has been replaced, `scan.JPG` becomes
    // `scan.pdf`, while a name with another ending, such as `notes.docx`, stays.
    return changeRecords(state, documentId, ({ bookmarks, mimeType, name, pageRevision, ...detail }) => ({
      ...detail,
      bookmarks: moveBookmarks(bookmarks, mapPageIndexAfter(pageChange)),
      pageRevision: pageChange.pageRevision ?? pageRevision,
      mimeType: isStored ? 'application/pdf' : mimeType,
      name: isStored ? name?.replace(/\.(png|jpe?g)$/i, '.pdf') : name,
    }));
  },

  setLoadingDocument: (state: DocumentState, loading: boolean): DocumentState => ({ ...state, loading }),

  setIsOpenViewer: (state: DocumentState, isOpenViewer: boolean): DocumentState => ({ ...state, isOpenViewer }),

  setShareesDocument: (state: DocumentState, shareesDocument: DocumentMember[]): DocumentState => ({
    ...state,
    shareesDocument,
  }),

  // Marks the people as loaded even if the list is empty, so that nobody invited can be told from
  // not loaded yet. Showing another document resets the mark.
  setPeopleInvitedList: (state: DocumentState, peopleInvitedList: Sharee[]): DocumentState => ({
    ...state,
    peopleInvitedList,
    areShareesLoaded: true,
  }),

  setRequestAccessList: (state: DocumentState, requestAccessList: Sharee[]): DocumentState => ({
    ...state,
    requestAccessList,
  }),

  // Merges the given positions, so one list can move to its next page without affecting the
  // others.
  setFollowingPages: (state: DocumentState, pages: Partial<DocumentState['followingPages']>): DocumentState => ({
    ...state,
    followingPages: { ...state.followingPages, ...pages },
  }),

  setLoadingShareesFetchMore: (state: DocumentState, loadingShareesFetchMore: boolean): DocumentState => ({
    ...state,
    loadingShareesFetchMore,
  }),

  // The two lists keep the role under different names: `permission` for members and `role` for
  // invited people. An email that isn't in the chosen list leaves that list as it is.
  updateUserPermissionStart(state: DocumentState, { isMemberList, email, role }: UserPermissionChange): DocumentState {
    return isMemberList
      ? { ...state, shareesDocument: changePerson(state.shareesDocument, email, { permission: role }) }
      : { ...state, peopleInvitedList: changePerson(state.peopleInvitedList, email, { role }) };
  },

  setListUserFound: (state: DocumentState, { userFound }: { userFound: FoundUser[] }): DocumentState => ({
    ...state,
    userFound,
  }),

  setLoadingFindShareUser: (state: DocumentState, loadingFindShareUser: boolean): DocumentState => ({
    ...state,
    loadingFindShareUser,
  }),

  /** Used when the workspace changes. Open documents stay open. */
  resetDocumentState: ({ documentDetail, viewerDocuments }: DocumentState): DocumentState => ({
    ...initialState,
    documentDetail,
    viewerDocuments,
  }),
};
