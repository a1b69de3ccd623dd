import {
  DocType,
  DocumentFilterTypes,
  FetchType,
  lastModifiedFilterCondition,
  ownedFilterCondition,
} from '@/state/document/documentEnums';
import { type DocumentListRequest, fetchDocument } from '@/state/document/documentSlice';
import { getDocumentsInFolder } from '@/state/folder/folderSlice';
import { getTab, getTabDocType } from '@/state/home/homeSelectors';
import { RouteName } from '@/state/navigation/routeName';
import type { RootState } from '@/state/rootReducer';

const PAGE_SIZE = 15;

const folderScreens: string[] = [RouteName.FOLDER_DOCUMENT_LIST, RouteName.SEARCH, RouteName.SEARCH_DOCUMENT_FOLDER];

/** Id of the folder on screen, or undefined if a tab is shown. */
export const openFolderId = ({ folder, app }: RootState) =>
  folderScreens.includes(app.currentScreen) ? folder.folderSelected._id : undefined;

const selectedOrgId = ({ authentication }: RootState) => authentication.organizationSelect?.organization?._id;

function listLocation(state: RootState): Partial<DocumentListRequest> {
  const tab = getTab(state);
  const folderId = openFolderId(state);
  if (folderId) return { folderId };
  if (tab === DocumentFilterTypes.Team) return { teamId: state.authentication.teamSelected?._id };
  const orgId = selectedOrgId(state);
  return orgId ? { orgId, tab } : { tab };
}

/** Requests the first page without any filter. */
export const firstPage: Pick<DocumentListRequest, 'filter' | 'query'> = {
  filter: {
    lastModifiedFilterCondition: lastModifiedFilterCondition.MODIFIED_BY_ANYONE,
    ownedFilterCondition: ownedFilterCondition.BY_ANYONE,
  },
  query: { minimumQuantity: PAGE_SIZE, searchKey: '' },
};

/** Returns the request for the first page of the visible list. */
export const buildDocumentListRequest = (state: RootState): DocumentListRequest => ({
  ...listLocation(state),
  ...firstPage,
});

/** Returns the action that loads a page of the open folder or the current tab. */
export const loadPage = (state: RootState, input: DocumentListRequest, fetchBehavior: FetchType) =>
  openFolderId(state)
    ? getDocumentsInFolder({ input, fetchBehavior })
    : fetchDocument({ input, docType: getTabDocType(state), fetchBehavior });

function listOnScreen(state: RootState, searchKey = '') {
  if (openFolderId(state)) return searchKey ? state.folder.folderSearchDocs : state.folder.folderDocs;
  return state.document[searchKey ? DocType.SearchDocs : getTabDocType(state)];
}

/** Returns the action that reloads all visible documents or search results without a loading indicator. */
export function refreshListAction(state: RootState, searchKey = '') {
  const request = buildDocumentListRequest(state);
  const minimumQuantity = Math.max(PAGE_SIZE, listOnScreen(state, searchKey).documents.length);
  const query = { searchKey, minimumQuantity };
  const trigger = loadPage(state, { ...request, query }, FetchType.ReFetch);
  return { ...trigger, payload: { ...trigger.payload, isQuiet: true } };
}

/** Returns the action that loads the next page, or undefined if there is none. */
export function loadNextPage(state: RootState) {
  const { hasNextPage, cursor } = listOnScreen(state);
  if (!hasNextPage) return undefined;
  const request = buildDocumentListRequest(state);
  return loadPage(state, { ...request, query: { ...request.query, cursor } }, FetchType.FetchMore);
}
