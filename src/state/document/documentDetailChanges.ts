import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { mapPageIndexAfter, type PageChange, StoredFile } from '@/xfdf/pageSteps';
import { copyPlainData } from '../copyPlainData';
import type { DocumentMember, FoundUser, PageBookmark, Sharee } from '../records';
import { type DocumentDetail, type DocumentState, initialState } from './documentState';
import { type BookmarkChange, moveBookmarks, withBookmarks } from './pageBookmarks';
import { withStar } from './recordList';

export interface BookmarkUpdate {
  documentId: string;
  bookmarks: BookmarkChange[];
}

interface UserPermissionChange {
  isMemberList?: boolean;
  email: string;
  role: string;
}

const changeDetail = (state: DocumentState, fields: DocumentDetail): DocumentState => ({
  ...state,
  documentDetail: { ...state.documentDetail, ...fields },
});

function changePerson<Person extends { email: string }>(people: Person[], email: string, fields: Partial<Person>) {
  const person = people.find((candidate) => candidate.email === email);
  return person ? people.map((other) => (other === person ? { ...person, ...fields } : other)) : people;
}

export const documentDetailChanges = {
  setDocumentDetail(state: DocumentState, detail: DocumentDetail | null | undefined): DocumentState {
    if (!detail || Object.keys(detail).length === 0) return state;
    return { ...state, documentDetail: copyPlainData(detail) };
  },

  /** Updates fields of the open document. Does nothing if another one has been opened meanwhile. */
  updateDocumentDetail(state: DocumentState, { _id, ...fields }: DocumentDetail & { _id: string }): DocumentState {
    return state.documentDetail._id === _id ? changeDetail(state, fields) : state;
  },

  resetDocumentDetail(state: DocumentState): DocumentState {
    return { ...state, documentDetail: {} };
  },

  clearDocumentDetail(state: DocumentState): DocumentState {
    return { ...state, documentDetail: {} };
  },

  setDocumentDetailImageSignedUrls(state: DocumentState, imageSignedUrls: Record<string, string>): DocumentState {
    return changeDetail(state, { imageSignedUrls });
  },

  setDocumentEnableGoogleSync(state: DocumentState, enableGoogleSync: boolean): DocumentState {
    return changeDetail(state, { enableGoogleSync });
  },

  setDocumentDetailAnnotations(state: DocumentState, newAnnotations: AnnotationItem[]): DocumentState {
    return changeDetail(state, { newAnnotations });
  },

  updateDocumentStarInViewerLocal(
    state: DocumentState,
    { clientId, documentId, isStarred }: { clientId: string; documentId?: string; isStarred?: boolean },
  ): DocumentState {
    const { documentDetail } = state;
    if (documentId && documentId !== documentDetail._id) return state;
    return { ...state, documentDetail: withStar(documentDetail, clientId, isStarred) };
  },

  setBookmarks(state: DocumentState, { documentId, bookmarks }: BookmarkUpdate): DocumentState {
    const { _id, bookmarks: stored } = state.documentDetail;
    return _id === documentId ? changeDetail(state, { bookmarks: withBookmarks(stored, bookmarks) }) : state;
  },

  /** Replaces all bookmarks by those from the server. */
  replaceBookmarks(
    state: DocumentState,
    { documentId, bookmarks }: { documentId: string; bookmarks: PageBookmark[] },
  ): DocumentState {
    const kept = bookmarks.map((entry) => ({ ...entry, bookmark: entry.bookmark.filter(({ message }) => message) }));
    return state.documentDetail._id === documentId ? changeDetail(state, { bookmarks: JSON.stringify(kept) }) : state;
  },

  /** Updates the open document's bookmarks, page revision and type after its pages have changed. */
  changePagesOfDetail(
    state: DocumentState,
    { documentId, pageChange }: { documentId: string; pageChange: PageChange },
  ): DocumentState {
    const { _id, bookmarks, mimeType, name, pageRevision } = state.documentDetail;
    if (_id !== documentId) return state;
    // Once the server has replaced its file, the document is a PDF, whatever its original type.
    const isStored = Object.values<string>(StoredFile).includes(pageChange.type);
    return changeDetail(state, {
      bookmarks: moveBookmarks(bookmarks, mapPageIndexAfter(pageChange)),
      pageRevision: pageChange.pageRevision ?? pageRevision,
      mimeType: isStored ? 'application/pdf' : mimeType,
      name: isStored ? name?.replace(/\.(png|jpe?g)$/i, '.pdf') : name,
    });
  },

  setLoadingDocument: (state: DocumentState, loading: boolean): DocumentState => ({ ...state, loading }),

  setIsOpenViewer: (state: DocumentState, isOpenViewer: boolean): DocumentState => ({ ...state, isOpenViewer }),

  setShareesDocument: (state: DocumentState, shareesDocument: DocumentMember[]): DocumentState => ({
    ...state,
    shareesDocument,
  }),

  setPeopleInvitedList: (state: DocumentState, peopleInvitedList: Sharee[]): DocumentState => ({
    ...state,
    peopleInvitedList,
  }),

  setRequestAccessList: (state: DocumentState, requestAccessList: Sharee[]): DocumentState => ({
    ...state,
    requestAccessList,
  }),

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

  /** Used when the workspace changes. The open document stays open. */
  resetDocumentState: ({ documentDetail }: DocumentState): DocumentState => ({ ...initialState, documentDetail }),
};
