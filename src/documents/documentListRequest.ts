import {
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

/** The folder whose documents are on screen. It goes before the tab that lies below it. */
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

/** The first page of whatever list, nothing left out. */
export const firstPage: Pick<DocumentListRequest, 'filter' | 'query'> = {
  filter: {
    lastModifiedFilterCondition: lastModifiedFilterCondition.MODIFIED_BY_ANYONE,
    ownedFilterCondition: ownedFilterCondition.BY_ANYONE,
  },
  query: { minimumQuantity: PAGE_SIZE, searchKey: '' },
};

/** Asks for the first page of what is on screen. */
export const buildDocumentListRequest = (state: RootState): DocumentListRequest => ({
  ...listLocation(state),
  ...firstPage,
});

/** The trigger that loads a page, of the open folder or of the tab's list. */
export const loadPage = (state: RootState, input: DocumentListRequest, fetchBehavior: FetchType) =>
  openFolderId(state)
    ? getDocumentsInFolder({ input, fetchBehavior })
    : fetchDocument({ input, docType: getTabDocType(state), fetchBehavior });

const listOnScreen = (state: RootState) =>
  openFolderId(state) ? state.folder.folderDocs : state.document[getTabDocType(state)];

/** Asks anew for as much as is shown, without a sign of it. */
export function refreshListAction(state: RootState) {
  const request = buildDocumentListRequest(state);
  const query = { ...request.query, minimumQuantity: Math.max(PAGE_SIZE, listOnScreen(state).documents.length) };
  const trigger = loadPage(state, { ...request, query }, FetchType.ReFetch);
  return { ...trigger, payload: { ...trigger.payload, isQuiet: true } };
}

/** The trigger for the next page of the list on screen; none when the list has all. */
export function loadNextPage(state: RootState) {
  const { hasNextPage, cursor } = listOnScreen(state);
  if (!hasNextPage) return undefined;
  const request = buildDocumentListRequest(state);
  return loadPage(state, { ...request, query: { ...request.query, cursor } }, FetchType.FetchMore);
}
