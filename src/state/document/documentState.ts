import type { AnnotationItem } from '@/xfdf/annotationDetail';
import type { DocumentData, DocumentMember, FoundUser, Sharee } from '../records';

export interface DocsList {
  documents: DocumentData[];
  hasNextPage: boolean;
  /** The server's cursor of the last page stored. */
  cursor: string;
  /** A page has been stored since the list was emptied or marked for reloading. */
  hasFirstLoaded: boolean;
  /** What the search results were searched for. */
  searchKey?: string;
}

/** The open document; without an _id there is none. */
export type DocumentDetail = Partial<DocumentData> & {
  newAnnotations?: AnnotationItem[];
};

export interface DocumentState {
  /** The open document's detail or its sharing data is loading. */
  loading: boolean;
  /** Unset until the first page of any list was asked for; screens treat that as loading. */
  loadingList?: boolean;
  loadingRefreshList: boolean;
  loadingListFetchMore: boolean;
  loadingSearch: boolean;
  loadingRefreshSearch: boolean;
  loadingSearchFetchMore: boolean;
  isMultipleMode: boolean;
  myDocs: DocsList;
  sharedDocs: DocsList;
  zuravaDocs: DocsList;
  teamDocs: DocsList;
  starredDocs: DocsList;
  searchDocs: DocsList;
  shareesDocument: DocumentMember[];
  requestAccessList: Sharee[];
  peopleInvitedList: Sharee[];
  documentDetail: DocumentDetail;
  userFound: FoundUser[];
  loadingFindShareUser: boolean;
  isOpenViewer: boolean;
}

const emptyDocsList: DocsList = { documents: [], hasNextPage: false, cursor: '', hasFirstLoaded: false };

export const initialState: DocumentState = {
  loading: false,
  loadingList: undefined,
  loadingRefreshList: false,
  loadingListFetchMore: false,
  loadingSearch: false,
  loadingRefreshSearch: false,
  loadingSearchFetchMore: false,
  isMultipleMode: false,
  myDocs: emptyDocsList,
  sharedDocs: emptyDocsList,
  zuravaDocs: emptyDocsList,
  teamDocs: emptyDocsList,
  starredDocs: emptyDocsList,
  searchDocs: { ...emptyDocsList, searchKey: '' },
  shareesDocument: [],
  requestAccessList: [],
  peopleInvitedList: [],
  documentDetail: {},
  userFound: [],
  loadingFindShareUser: false,
  isOpenViewer: false,
};
