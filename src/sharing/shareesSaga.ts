import { createAction } from '@reduxjs/toolkit';
import { all, call, put, race, take } from 'redux-saga/effects';
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { AlertService } from '@/services/dialogs/alertService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { reapplyOptimisticUpdates } from '@/services/requests/optimisticUpdate';
import { whileOnScreens, withLoading } from '@/services/requests/sagaDecorators';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { isShareScreenOpen, SHARE_SCREENS } from '@/state/navigation/shareScreens';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { ImageAssets } from '@/ui/images/imageAssets';
import { followingPagesOf } from './nextShareesSaga';
import { selectSharedDocument } from './shareView';
import * as api from './sharingApi';

const image = ImageAssets.TOAST_WARNING;

function showAccessDenied() {
  AlertService.show({
    image: ImageAssets.OPS,
    title: "Oops! This document isn't available at the moment",
    content: 'You do not have permission to access this file.',
    labelButtonNo: 'Ok',
  });
}

/** Cancels running loads, whose response may not contain the latest change. */
export const cancelOlderLoads = createAction('document/endOlderLoads');

const LOADS = [slice.getShareesDocument.type, slice.getShareesDocumentOrg.type, cancelOlderLoads.type];

/** Runs a load for the share screen. Cancelled when the user leaves the screen or another load starts. */
function forShareScreen(load: (documentId: string, isQuiet: boolean) => Generator) {
  const loadPeople = whileOnScreens(SHARE_SCREENS, function* loadUntilNext(documentId: string, isQuiet: boolean) {
    yield race([call(load, documentId, isQuiet), take(LOADS)]);
  });
  const loadWithIndicator = withLoading(slice.setLoadingDocument, loadPeople);
  return ({ documentId, isQuiet = false }: slice.ShareesRequest) =>
    (isQuiet ? loadPeople : loadWithIndicator)(documentId, isQuiet);
}

/**
 * Loads the document of the share screen. Where it is open already, only the fields that sharing can change are
 * updated, to keep its annotations and signed URLs.
 */
function* loadSharedDocument(documentId: string) {
  const { data } = yield* typedCall(queryGetDocumentDetail, documentId);
  const { _id: knownId } = yield* selectSharedDocument(documentId);
  if (!data?.document) return;
  const { _id, roleOfDocument, shareSetting } = data.document;
  if (!knownId) yield put(slice.setDocumentDetail(data.document));
  yield put(slice.updateDocumentDetail({ _id, roleOfDocument, shareSetting }));
}

function* showRequests({ requesters = [], ...page }: api.Requesters = {}) {
  yield put(slice.setRequestAccessList(requesters));
  yield put(slice.setFollowingPages({ request: followingPagesOf(page, requesters.length) }));
}

const loadSharees = (ask: typeof api.queryGetShareesOrgDocument) =>
  forShareScreen(function* loadPeople(documentId, isQuiet) {
    const screen = NavigationService.currentScreen();
    const { shareesDocument, requestAccessList } = yield* typedSelect((state) => state.document);
    const shown = { members: shareesDocument.length, requests: requestAccessList.length };
    try {
      const [sharees]: [api.ShareesResponse] = yield all([
        call(ask, documentId, shown),
        call(loadSharedDocument, documentId),
      ]);
      // The query for invited people returns no members. Keep those that are already shown.
      if (sharees.internalMemberPayload) {
        const { members = [], ...page } = sharees.internalMemberPayload;
        yield put(slice.setShareesDocument(members));
        yield put(slice.setFollowingPages({ member: followingPagesOf(page, members.length) }));
      }
      yield put(slice.setPeopleInvitedList(sharees.internalShareList?.sharees ?? []));
      yield* showRequests(sharees.requestAccessList);
      yield* reapplyOptimisticUpdates();
    } catch (error) {
      const { code } = extractError(error);
      const isMissing = code === ERROR_CODE.BAD_REQUEST;
      if (isMissing || code === ERROR_CODE.FORBIDDEN_RESOURCE) NavigationService.goBack(screen);
      if (isMissing) NavigationService.navigate(RouteName.DOCUMENT_NOT_FOUND);
      else if (code === ERROR_CODE.FORBIDDEN_RESOURCE) showAccessDenied();
      else {
        const areShown = yield* typedSelect((state) => state.document.areShareesLoaded);
        handleError({ error, image, displayAlert: !isQuiet, showsLostResponse: areShown });
      }
    }
  });

/** Loads the people with whom a document is shared. */
export const getShareesDocumentSaga = loadSharees(api.queryGetShareesDocument);

/** Also loads the members of the document's Zurava or team. */
export const getShareesDocumentOrgSaga = loadSharees(api.queryGetShareesOrgDocument);

export const getRequestAccessListSaga = forShareScreen(function* getRequestAccessList(documentId, isQuiet) {
  try {
    const { data } = yield* typedCall(api.queryRequestAccessListData, documentId);
    yield* showRequests(data?.getRequestAccessDocsList);
    yield* reapplyOptimisticUpdates();
  } catch (error) {
    const isClosed = extractError(error).code === ERROR_CODE.FORBIDDEN_RESOURCE;
    handleError({ error, displayAlert: !isClosed && !isQuiet });
  }
});

/** Returns the action that reloads the people of a document, with members if it belongs to a Zurava or team. */
export const fetchShareesAction = ({ isPersonal }: { isPersonal?: boolean }, request: slice.ShareesRequest) =>
  (isPersonal ? slice.getShareesDocument : slice.getShareesDocumentOrg)(request);

/** Reloads the people after a change if the document's share screen is still open. */
export function* reloadSharees(documentId: string) {
  const document = yield* selectSharedDocument(documentId);
  if (document._id && isShareScreenOpen()) yield put(fetchShareesAction(document, { documentId }));
}
