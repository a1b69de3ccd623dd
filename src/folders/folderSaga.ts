/*
 * Carries out the folder actions of the store: it calls the server, puts the results into the
 * folder lists and reports success or failure. `folderSagas` at the end binds each action to its
 * saga and decides whether a newer action cancels an older one. Loads go through a shared path
 * that picks the query, sets a loading flag, and stores the response in the list chosen by the
 * request, provided the same workspace is still selected. Changes rely on helpers that deal with
 * lost responses, so the sagas here supply the means to find out what the server has done.
 */
import { call, put } from 'redux-saga/effects';
import { changeStar } from '@/documents/changeStar';
import { changeDocumentStar } from '@/documents/documentChangeSaga';
import { takePagesInSession } from '@/documents/pagedLists';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { handleError } from '@/services/errors/handleError';
import type { FlagSetter } from '@/services/requests/loading';
import { RejectedError } from '@/services/requests/rejection';
import { retryDeletion, retryTemporaryFailures, runMutationOnce } from '@/services/requests/runMutation';
import { withAppLoading, withErrorMessage, withLoading } from '@/services/requests/sagaDecorators';
import { withReplayedChanges } from '@/services/requests/withReplayedChanges';
import {
  takeEveryInSession,
  takeLatestInSession,
  takeLatestPerItemInSession,
} from '@/state/authentication/sessionEffects';
import { deepEqual } from '@/state/deepEqual';
import { DocumentFilterTypes, FetchType } from '@/state/document/documentEnums';
import { FolderDocType, FolderType } from '@/state/folder/folderEnums';
import * as slice from '@/state/folder/folderSlice';
import type { FolderData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import * as api from './foldersApi';

/**
 * There is no entry for `FetchMore`, and a request may have no `fetchBehavior`. In both cases the
 * loader runs without a flag.
 */
const folderFlags: Partial<Record<FetchType, FlagSetter>> = {
  [FetchType.Fetch]: slice.setLoadingFolder,
  [FetchType.ReFetch]: slice.setLoadingRefreshFolder,
};

const documentFlags: Record<FetchType, FlagSetter> = {
  [FetchType.Fetch]: slice.setLoadingDocsFolder as FlagSetter,
  [FetchType.ReFetch]: slice.setLoadingRefreshDocsFolder,
  [FetchType.FetchMore]: slice.setLoadingDocsFolderFetchMore,
};

type NewFolder = ReturnType<typeof slice.createFolder>['payload'];

/** Returns the list that a new folder is added to. */
function listOfNew({ orgId, teamId, isNotify }: NewFolder) {
  // The type of `isNotify` matters, not its value. `{ orgId: 'o', isNotify: false }` gives the
  // organization's list, while `{ orgId: 'o' }` gives the user's own folders inside that
  // organization.
  if (orgId) return typeof isNotify === 'boolean' ? FolderType.ZuravaFolder : FolderType.MyFolder;
  return teamId ? FolderType.TeamFolder : FolderType.MyFolder;
}

/** False if the user has switched to another workspace or team since. */
const isOnScreen =
  ({ orgId, teamId }: NewFolder) =>
  ({ authentication: { organizationSelect, teamSelected } }: RootState) =>
    teamId ? teamSelected?._id === teamId : organizationSelect?.organization?._id === orgId;

/**
 * Returns undefined if the response contains no folder; the caller turns that into an error.
 */
async function createIn(folderType: FolderType, input: NewFolder) {
  if (folderType === FolderType.ZuravaFolder)
    return (await api.mutationCreateOrganizationFolder(input)).data?.createOrganizationFolder;
  if (folderType === FolderType.TeamFolder)
    return (await api.mutationCreateOrganizationTeamFolder(input)).data?.createOrganizationTeamFolder;
  // `MyFolder` stands for two places, the personal workspace and the personal folders in an
  // organization, so here `orgId` selects the mutation.
  if (input.orgId) return (await api.createPersonalFolderInOrgApi(input)).data?.createPersonalFolderInOrg;
  return (await api.mutationCreateFolder(input)).data?.createFolder;
}

function* createFolderSaga({ payload }: ReturnType<typeof slice.createFolder>) {
  const { name, orgId, teamId } = payload;
  const folderType = listOfNew(payload);
  // Read before the mutation, so that a folder which already had the same name isn't taken for the
  // new one later.
  const { folders: earlier } = yield* typedSelect((state) => state.folder[folderType]);
  let folder: FolderData | undefined;
  yield* runMutationOnce(
    function* create() {
      folder = yield* typedCall(createIn, folderType, payload);
      // Without this, an answer that contains no folder would end in the success message.
      if (!folder) throw new RejectedError();
    },
    function* isMade() {
      // Asked when it is unclear whether the folder was created. The personal workspace has its
      // own query; the other one chooses by `folderType`.
      const askFor = orgId || teamId ? fetchOrganizationFolders : fetchPersonalFolders;
      const folders = yield* typedCall(askFor, { folderType, orgId, teamId, sortOptions: { createdAt: 'DESC' } });
      // Looks for the same name, apart from outer spaces, under an id that wasn't listed before.
      // With 'earlier' listed and both 'new' and 'earlier' returned as "Plans", it finds 'new'.
      // The list is sorted by newest first, so the latest match wins.
      folder = folders.find(
        (found) => found.name?.trim() === name.trim() && !earlier.some(({ _id }) => _id === found._id),
      );
      return !!folder;
    },
  );
  // The selection is read after the answer. If the user has moved on, the folder would appear in
  // the wrong list, so it is left out, but the success message is still shown.
  if (folder && (yield* typedSelect(isOnScreen(payload)))) {
    yield put(slice.updateFoldersData({ type: 'add', behavior: 'add', folder, folderType }));
  }
  ToastService.success({ msg: 'Folder has been created' });
}

/** Doesn't change the lists: a live event does. */
function* editFolderInfoSaga({ payload }: ReturnType<typeof slice.editFolderInfo>) {
  // Some servers return nothing.
  yield* retryTemporaryFailures(() => typedCall(api.mutationEditFolderInfo, payload));
  ToastService.success({ msg: 'Folder has been edited' });
}

/**
 * Any tab other than the organization's and the team's falls back to the user's own folders.
 */
const listOfTab = (tab: DocumentFilterTypes) => {
  if (tab === DocumentFilterTypes.Zurava) return FolderType.ZuravaFolder;
  return tab === DocumentFilterTypes.Team ? FolderType.TeamFolder : FolderType.MyFolder;
};

function* deleteFolderSaga({ payload }: ReturnType<typeof slice.deleteFolder>) {
  const { folder, isNotify, currentDocType } = payload;
  // "Not found" means that the folder is already gone. It is treated as a success, so the folder
  // still leaves the list below.
  yield* retryDeletion(ERROR_CODE.NOT_FOUND, () => typedCall(api.mutationDeleteFolder, { folder, isNotify }));
  // Without a tab it is unknown which list shows the folder, so no list is changed here.
  if (currentDocType) {
    const folderType = listOfTab(currentDocType);
    yield put(slice.updateFoldersData({ type: 'delete', behavior: 'delete', folder, folderType }));
  }
  ToastService.success({ msg: 'Folder has been deleted' });
}

function* starFolderSaga({ payload: { folderId, isStarred } }: ReturnType<typeof slice.starFolder>) {
  const userId = (yield* typedSelect((state) => state.authentication.currentUser._id)) ?? '';
  // The position is noted before `show` runs, because removing the star takes the folder out of
  // this list at once.
  const { folders: starred } = yield* typedSelect((state) => state.folder.starredFolders);
  const index = starred.findIndex(({ _id }) => _id === folderId);
  yield* changeStar({
    id: folderId,
    isStarred,
    // Shows a star state, both for the change itself and for undoing it. With [a, b] starred,
    // removing the star of a leaves [b]; after a failure `show(true)` puts a back at index 0. For
    // a folder that wasn't in the list the index is -1, and nothing is reinserted.
    *show(shown) {
      yield put(slice.updateStarFolderLocal({ userId, folderId, isStarred: shown }));
      if (shown && index !== -1) yield put(slice.restoreStarredFolder({ folder: starred[index], index }));
    },
    // Sends just the id and not the wanted state. Repeating it blindly could reverse the star,
    // which is why the state on the server can be queried below.
    toggle: () => typedCall(api.mutationStarFolder, folderId),
    *isStarredOnServer() {
      const { data } = yield* typedCall(api.queryGetFolderDetail, folderId);
      return !!data?.getFolderDetail?.listUserStar?.includes(userId);
    },
  });
}

/** Returns the list that stores the response, or undefined if only the caller gets it. */
function targetList({ payload }: { payload: slice.FolderListRequest }) {
  // The order decides when several options are set: a request that only its caller uses stores
  // nothing even with a search key, and a move request with a search key fills the move list.
  if (payload.disableUpdateState) return undefined;
  if (payload.isMoveType) return FolderType.MoveFolder;
  return payload.searchKey ? FolderType.SearchFolder : payload.folderType;
}

/** The workspace and team of a request. If the user has switched since, the response is discarded. */
const selectionFor =
  ({ folderType }: slice.FolderListRequest) =>
  ({ authentication }: RootState) =>
    [
      authentication.currentUser._id,
      authentication.organizationSelect?.organization?._id,
      folderType === FolderType.TeamFolder && authentication.teamSelected?._id,
    ].join();

type LoadFolders = (request: slice.FolderListRequest) => Promise<FolderData[]>;

function* loadFolders(ask: LoadFolders, request: slice.FolderListRequest): SagaGenerator<boolean> {
  try {
    // Taken before the request and compared with a second reading after it. For user u in
    // organization o it is "u,o,false", and for team folders "u,o,t". Switching teams therefore
    // discards a response with team folders but no other.
    const selection = yield* typedSelect(selectionFor(request));
    const folders = yield* typedCall(ask, request);
    // Called before the checks below, so the caller gets the folders even if they aren't stored.
    // It is inside the `try`, so an exception in the callback is handled like a failed request.
    request.callbackSuccess?.(folders);
    const folderType = targetList({ payload: request });
    const isCurrent = selection === (yield* typedSelect(selectionFor(request)));
    // The result tells the wrapper whether a list was stored.
    if (!folderType || !isCurrent) return false;
    yield put(slice.setFoldersData({ folders, folderType }));
    return true;
  } catch (error) {
    // A request with neither option runs in the background, and its failure raises no alert.
    const isAskedFor = Boolean(request.fetchBehavior || request.disableUpdateState);
    const list = targetList({ payload: request });
    // Searches and empty lists show the failure themselves.
    const isShown = list && (request.searchKey || !(yield* typedSelect(({ folder }) => folder[list].hasFirstLoaded)));
    // For example, when a loaded list is requested again without a search key, the old folders
    // stay visible and the list gives no sign of the failure. `isShown` is then false, so a lost
    // response is reported here.
    handleError({ error, displayAlert: isAskedFor, showsLostResponse: !isShown });
    return false;
  }
}

/**
 * A response may have been put together before a folder was added, changed or removed. These are
 * the actions to apply again, so that storing the response doesn't undo them.
 */
const loadNewestFolders = withReplayedChanges([slice.updateFoldersData, slice.addFolderToList], loadFolders);

/**
 * Makes the saga for one kind of query, so that personal and organization requests share flags,
 * storing and error handling.
 */
const folderLoader = (askFor: LoadFolders) =>
  function* loadFoldersSaga({ payload }: { payload: slice.FolderListRequest }) {
    const { fetchBehavior, disableUpdateState } = payload;
    const setFlag = fetchBehavior && folderFlags[fetchBehavior];
    const load = setFlag ? withLoading(setFlag, loadNewestFolders) : loadNewestFolders;
    // The two indicators don't exclude each other: a request with `Fetch` and `disableUpdateState`
    // sets the folder flag as well as the one for the whole app.
    yield call(disableUpdateState ? withAppLoading(load) : load, askFor, payload);
  };

const fetchPersonalFolders: LoadFolders = async (request) =>
  (await api.queryGetPersonalFolders(request)).data?.getPersonalFolders ?? [];

/**
 * The query follows `folderType` and not the list that is filled, so a search among team folders
 * still asks for that team. Starred folders use the last query. A missing answer becomes an empty
 * list.
 */
const fetchOrganizationFolders: LoadFolders = async (request) => {
  if (request.folderType === FolderType.TeamFolder) {
    return (await api.queryGetTeamFolders(request)).data?.getOrganizationTeamFolders ?? [];
  }
  if (request.folderType === FolderType.MyFolder) {
    return (await api.getPersonalFoldersInOrgApi(request)).data?.getPersonalFoldersInOrg ?? [];
  }
  return (await api.queryGetOrganizationFolders(request)).data?.getOrganizationFolders ?? [];
};

/**
 * Leaves the store alone: the folder goes to the callback, which isn't called if the answer has no
 * folder or the request fails.
 */
function* getFolderDetailSaga({ payload }: ReturnType<typeof slice.getFolderDetail>) {
  try {
    const { data } = yield* typedCall(api.queryGetFolderDetail, payload.folderId);
    if (data?.getFolderDetail) payload.callbackSuccess?.(data.getFolderDetail);
  } catch (error) {
    handleError({ error });
  }
}

type GetDocumentsInFolder = ReturnType<typeof slice.getDocumentsInFolder>;

/**
 * Search results have their own list, so that a search doesn't replace the documents of the open
 * folder.
 */
const documentListOf = ({ payload }: GetDocumentsInFolder) =>
  payload.input.query.searchKey ? FolderDocType.FolderSearchDocs : FolderDocType.FolderDocs;

function* loadDocumentPage(action: GetDocumentsInFolder): SagaGenerator<boolean> {
  const { input, fetchBehavior, isQuiet } = action.payload;
  try {
    const { getDocuments: page } = yield* typedCall(api.getDocumentsInFolderApi, input);
    yield put(
      slice.getDocumentsInFolderSuccess({
        fetchBehavior,
        input: page.documents,
        cursor: page.cursor ?? '',
        hasNextPage: page.hasNextPage ?? false,
        searchKey: input.query.searchKey,
        folderDocType: documentListOf(action),
      }),
    );
    return true;
  } catch (error) {
    // A quiet request raises no alert, and a lost response is reported just for a refresh.
    handleError({ error, displayAlert: !isQuiet, showsLostResponse: fetchBehavior === FetchType.ReFetch });
    return false;
  }
}

/**
 * The same protection as for the folder lists: documents that are changed or removed during a load
 * must not come back with an older page.
 */
const loadNewestPage = withReplayedChanges(
  [slice.updateFolderDoc, slice.removeDocsList, slice.removeDocumentsFormTeamDocsFolder],
  loadDocumentPage,
);

function* updateFolderDocsStarSaga({ payload }: ReturnType<typeof slice.updateFolderDocsStar>) {
  yield* changeDocumentStar(payload, [slice.updateFolderDocStarLocal]);
}

/**
 * A new request cancels an earlier one with the same key. Requests that only their caller uses have a key for each
 * workspace or team, so that they can run side by side.
 */
const requestedList = (action: { payload: slice.FolderListRequest }) => {
  const { folderType, orgId, teamId } = action.payload;
  // Searches share one key whatever folders they look in, so a newer search replaces an older one.
  // A request that stores nothing gets a key such as the folder type followed by ",o,", in which
  // the team is blank.
  return targetList(action) ?? [folderType, orgId, teamId].join();
};

/**
 * Compares the content, because callers build a new payload object for each dispatch and a
 * comparison by reference would never match.
 */
const isSameRequest = (earlier: { payload: slice.FolderListRequest }, action: { payload: slice.FolderListRequest }) =>
  deepEqual(earlier.payload, action.payload);

export function* folderSagas() {
  // Every action runs to its end. `takeLatest` would hide the rejection of an earlier one.
  yield takeEveryInSession(slice.createFolder, withErrorMessage(createFolderSaga));
  // The key is the folder, so editing b while a is being saved lets both finish, and a rejection
  // of a is still shown.
  yield takeLatestPerItemInSession(
    slice.editFolderInfo,
    ({ payload }) => payload.folderId,
    withErrorMessage(editFolderInfoSaga),
  );
  yield takeEveryInSession(slice.deleteFolder, withErrorMessage(deleteFolderSaga));
  yield takeLatestPerItemInSession(
    slice.getPersonalFolders,
    requestedList,
    folderLoader(fetchPersonalFolders),
    isSameRequest,
  );
  // A newer request cancels the older one, whose callback then isn't called.
  yield takeLatestInSession(slice.getFolderDetail, getFolderDetailSaga);
  yield takePagesInSession(slice.getDocumentsInFolder, {
    listOf: documentListOf,
    // Uses the same choice as `listOf`, so that the list that is inspected is also the one that
    // gets filled.
    selectList: ({ folder }, request) => folder[documentListOf(request)],
    flagOf: ({ payload }) => documentFlags[payload.fetchBehavior],
    load: loadNewestPage,
  });
  yield takeLatestPerItemInSession(
    slice.getOrganizationFolders,
    requestedList,
    folderLoader(fetchOrganizationFolders),
    isSameRequest,
  );
  yield takeEveryInSession(slice.starFolder, starFolderSaga);
  yield takeEveryInSession(slice.updateFolderDocsStar, updateFolderDocsStarSaga);
}
