import type { AnnotationItem } from '@/xfdf/annotationDetail';
import type { DocumentData, DocumentMember, FoundUser, Sharee } from '../records';

export interface DocsList {
  documents: DocumentData[];
  hasNextPage: boolean;
  /** Server cursor after the last page that was loaded. */
  cursor: string;
  /** True if a page was loaded since the list was emptied or marked for reloading. */
  hasFirstLoaded: boolean;
  /** The search text that the results belong to. */
  searchKey?: string;
}

/** A document that a screen works on. Without `_id`, there is none, or it is a file on the device. */
export type DocumentDetail = Partial<DocumentData> & {
  newAnnotations?: AnnotationItem[];
};

/** What isn't loaded yet of a list of people. */
export interface FollowingPages {
  /** Number of people on these pages. */
  count: number;
  cursor: string;
}

export interface DocumentState {
  /** True while the open document's details or sharing data are loading. */
  loading: boolean;
  /** Undefined until a list is first requested. Screens treat that as loading. */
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
  followingPages: Record<'member' | 'request', FollowingPages>;
  loadingShareesFetchMore: boolean;
  /** True once the people of `documentDetail` have been loaded. There may be none. */
  areShareesLoaded: boolean;
  /** The document of the screen in front. Any screen may replace it. */
  documentDetail: DocumentDetail;
  /** The documents of open viewers, by viewer. Only changes that name the document reach them from elsewhere. */
  viewerDocuments: Record<string, DocumentDetail>;
  userFound: FoundUser[];
  loadingFindShareUser: boolean;
  isOpenViewer: boolean;
}

const lastPage: FollowingPages = { count: 0, cursor: '' };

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
  followingPages: { member: lastPage, request: lastPage },
  loadingShareesFetchMore: false,
  areShareesLoaded: false,
  documentDetail: {},
  viewerDocuments: {},
  userFound: [],
  loadingFindShareUser: false,
  isOpenViewer: false,
};
