/*
 * Loads pages of documents into the document slice, for a tab's list or for search results. Each
 * fetchDocument request goes through takePagesInSession to loadUnlessOffline, which checks the
 * session and connection before it calls loadPage through withReplayedChanges. The loading flag,
 * the list that is read and the list that is written all depend on whether the request has a
 * search key, so these choices must stay in step.
 */
import { call, put } from 'redux-saga/effects';
import { handleError } from '@/services/errors/handleError';
import type { FlagSetter } from '@/services/requests/loading';
import { withReplayedChanges } from '@/services/requests/withReplayedChanges';
import { DocType, FetchType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import type { RootState } from '@/state/rootReducer';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import { getDocumentsApi, getDocumentsTeamApi } from './documentsApi';
import { takePagesInSession } from './pagedLists';

type FetchDocument = ReturnType<typeof slice.fetchDocument>;

/**
 * The Record type makes the compiler demand a flag for every FetchType, here and in searchFlags.
 */
const tabListFlags: Record<FetchType, FlagSetter> = {
  [FetchType.Fetch]: slice.setLoadingList,
  [FetchType.ReFetch]: slice.setLoadingRefreshList,
  [FetchType.FetchMore]: slice.setLoadingListFetchMore,
};

const searchFlags: Record<FetchType, FlagSetter> = {
  [FetchType.Fetch]: slice.setLoadingSearch,
  [FetchType.ReFetch]: slice.setLoadingRefreshSearch,
  [FetchType.FetchMore]: slice.setLoadingSearchFetchMore,
};

/**
 * A search started from any tab goes to SearchDocs, so its results don't overwrite that tab's own
 * list.
 */
const listOf = ({ payload }: FetchDocument) => (payload.input.query.searchKey ? DocType.SearchDocs : payload.docType);

const flagOf = ({ payload }: FetchDocument) =>
  (payload.input.query.searchKey ? searchFlags : tabListFlags)[payload.fetchBehavior];

/** The user, workspace and team of a request. If they have changed since, the response is discarded. */
const selectionFor =
  ({ payload }: FetchDocument) =>
  ({ authentication }: RootState) =>
    [
      authentication.currentUser._id,
      authentication.organizationSelect?.organization?._id,
      payload.input.teamId && authentication.teamSelected?._id,
    ].join();

const canFetch = ({ authentication, app }: RootState) => Boolean(authentication.accessToken) && app.isConnected;

function* loadPage(action: FetchDocument): SagaGenerator<boolean> {
  const { input, docType, fetchBehavior } = action.payload;
  // Taken before the request and compared after it. For user u1 in workspace o1 without a teamId,
  // the value is "u1,o1,"; a switch to o2 gives "u1,o2,", so the page is dropped and the result is
  // false. Without a teamId, a change of team doesn't matter.
  const selection = yield* typedSelect(selectionFor(action));
  // Uses docType rather than listOf, so a search from the team tab still queries the team's
  // documents.
  const ask = docType === DocType.TeamDocs ? getDocumentsTeamApi : getDocumentsApi;
  const { getDocuments: page } = yield* typedCall(ask, input);
  if (selection !== (yield* typedSelect(selectionFor(action)))) return false;
  yield put(
    slice.setDocsList({
      fetchBehavior,
      docType: listOf(action),
      input: page.documents,
      cursor: page.cursor ?? '',
      hasNextPage: page.hasNextPage ?? false,
      searchKey: input.query.searchKey,
    }),
  );
  return true;
}

const loadNewestPage = withReplayedChanges(
  [slice.updateDocsList, slice.addDocsListAfterUpload, slice.updateDocumentThumbnail, slice.removeDocumentsFromList],
  loadPage,
);

function* loadUnlessOffline(request: FetchDocument) {
  try {
    // Without an access token or a connection the request ends here, with no error reported.
    if (yield* typedSelect(canFetch)) yield call(loadNewestPage, request);
  } catch (error) {
    // A quiet request fails without an alert, and showsLostResponse is set for a refresh alone.
    const { isQuiet, fetchBehavior } = request.payload;
    handleError({ error, displayAlert: !isQuiet, showsLostResponse: fetchBehavior === FetchType.ReFetch });
  }
}

export function* documentListSagas() {
  yield takePagesInSession(slice.fetchDocument, {
    listOf,
    selectList: ({ document }, request) => document[listOf(request)],
    flagOf,
    load: loadUnlessOffline,
  });
}
