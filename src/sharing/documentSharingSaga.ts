/*
 * Connects the actions of the share screen to the sagas that load, search and change the people of
 * a document. A change to one person goes through changePerson, which gives optimisticUpdate the
 * steps to show and send it, and rethrows a failure. Only when it succeeds do the callers notify
 * the affected user over the socket, show a toast and reload the lists. Bulk changes have no
 * optimistic step: they work out who is affected, run one mutation per list and report once for
 * all lists.
 */
import { call, put } from 'redux-saga/effects';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import {
  isResponseLost,
  retryDeletion,
  retryTemporaryFailures,
  runMutation,
  runMutationWithRetry,
} from '@/services/requests/runMutation';
import { withErrorMessage, withLoading } from '@/services/requests/sagaDecorators';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { takeEveryInSession, takeLatestInSession } from '@/state/authentication/sessionEffects';
import { getPeopleInvitedListState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { acceptRequestPermissionSaga, rejectRequestPermissionSaga } from './accessRequests';
import { getNextShareesSaga } from './nextShareesSaga';
import { emitRoleChange, trackShared } from './shareEvents';
import { hidePeople, putIfDocumentOpen } from './shareeLists';
import {
  getRequestAccessListSaga,
  getShareesDocumentOrgSaga,
  getShareesDocumentSaga,
  reloadSharees,
} from './shareesSaga';
import { readSharedDocument, readShareView, selectSharedDocument } from './shareView';
import * as api from './sharingApi';
import { asMember, asPerson, personRules } from './sharingRules';
import { ShareOrgFilterTypes } from './sharingVocabulary';

/**
 * Reloads the people if another user has already removed this one, or if the response is lost: the server may have made
 * the change.
 */
function* changePerson<Value>(documentId: string, change: Parameters<typeof optimisticUpdate<Value, unknown>>[0]) {
  try {
    yield* optimisticUpdate(change);
  } catch (error) {
    if (isResponseLost(error) || extractError(error).code === ERROR_CODE.NOT_FOUND) yield* reloadSharees(documentId);
    // Rethrowing stops the caller, so a failed change sends no socket event and shows no success
    // toast.
    throw error;
  }
}

function* updateUserPermissionSaga({ payload }: ReturnType<typeof slice.updateUserPermission>) {
  const { documentId, email, role, currentRole = '', userId, isMemberList } = payload;
  // Read the document before the change: if the user opens another one while the request runs, a
  // later read would give an empty record, and isPersonal would be missing for the tracking below.
  const document = yield* selectSharedDocument(documentId);
  yield* changePerson(documentId, {
    item: `role of ${email} in ${documentId}`,
    from: currentRole,
    to: role,
    show: (shown) =>
      putIfDocumentOpen(documentId, slice.updateUserPermissionStart({ email, role: shown, isMemberList })),
    mutate: () => runMutationWithRetry(api.updateUserPermissionApi, { documentId, role, email }),
  });
  emitRoleChange(documentId, role, userId);
  ToastService.success({ msg: 'Permission updated' });
  yield* reloadSharees(documentId);
  if (document.isPersonal) trackShared(document, userId, role);
}

function* deleteUserPermissionSaga({ payload }: ReturnType<typeof slice.deleteUserPermission>) {
  const { documentId, email, userId } = payload;
  // This snapshot must be taken before the person is hidden, because hidePeople takes the old
  // position from it. When B is removed from [A, B, C], the list shows [A, C], and show(false)
  // inserts B at index 1 again.
  const { peopleInvitedList } = yield* typedSelect((state) => state.document);
  const { shareSetting } = yield* selectSharedDocument(documentId);
  yield* changePerson(documentId, {
    item: `access of ${email} to ${documentId}`,
    from: false,
    to: true,
    show: hidePeople(
      documentId,
      peopleInvitedList,
      (person) => person.email === email,
      getPeopleInvitedListState,
      slice.setPeopleInvitedList,
    ),
    // NOT_FOUND is passed along because a repeated deletion can meet a person whom the first
    // attempt already removed.
    mutate: () =>
      retryDeletion(ERROR_CODE.NOT_FOUND, () => runMutation(api.deleteUserPermissionApi, { documentId, email })),
  });
  const linkType = shareSetting?.linkType ?? '';
  socket.emit(SocketEvent.SHARE_PERMISSION, { type: 'DELETE', documentId, linkType, id: userId });
  ToastService.success({ msg: 'Update successfully' });
  yield* reloadSharees(documentId);
}

function* findUserShareSaga({ payload }: ReturnType<typeof slice.findUserShare>) {
  const { searchKey, documentId, targetType = 'DOCUMENT' } = payload;
  // Without a document, people are invited to a new Zurava. That list marks those it already has.
  const colleagues = documentId ? yield* typedSelect((state) => state.organization.usersSameDomain) : [];
  const { findUser } = yield* typedCall(api.queryFindUser, {
    excludeUserIds: colleagues.map(({ _id }) => _id),
    searchKey,
    targetId: documentId,
    targetType,
  });
  // A person without an ID gets the email address as _id, and || makes this apply to an empty
  // string as well. Code that uses these records must expect an address there, as trackShared
  // does. If findUser is null, an empty list is stored.
  const userFound = (findUser ?? []).map((person) => ({ ...person, _id: person._id || person.email }));
  yield put(slice.setListUserFound({ userFound }));
}

const findUserShareCovered = withLoading(slice.setLoadingFindShareUser, findUserShareSaga);

type BulkList = Exclude<ShareOrgFilterTypes, 'request'>;

const bulkUpdates: Record<
  BulkList,
  (change: { input: slice.BulkPermissionChange }) => Promise<{ data?: object | null }>
> = {
  member: api.bulkUpdateDocumentMemberListApi,
  invited: api.bulkUpdateDocumentInvitedListApi,
};

/** Skips people whose role the user can't change, such as administrators. */
function* peopleToChange(list: BulkList, { documentId, role }: slice.BulkPermissionChange) {
  // The member list on the screen may lack the following pages.
  const people =
    list === ShareOrgFilterTypes.Member
      ? (yield* retryTemporaryFailures(() => typedCall(api.queryAllMembers, documentId))).map(asMember)
      : (yield* typedSelect(getPeopleInvitedListState)).map(asPerson);
  // Read only after the member query has finished, so the rules apply to the current state and not
  // to the one before the wait.
  const state = yield* typedSelect((all) => all);
  const view = readShareView(state, readSharedDocument(state, documentId));
  // Leaves out the user, people who already have the role, and those the rules protect. The new
  // role is compared in lower case: for EDITOR, a person whose role is editor is skipped.
  return people.filter(
    (person) =>
      person.id !== view.userId &&
      person.role !== role.toLowerCase() &&
      personRules(view, person, list).canEditPermission,
  );
}

function* updateList(input: slice.BulkPermissionChange, list: BulkList) {
  // Find the people before the mutation. Afterwards their roles may already equal the new one, so
  // the filter would drop them and nobody would be notified. The request itself gets only the
  // input; this list just decides who receives an event.
  const people = yield* peopleToChange(list, input);
  yield* runMutationWithRetry(bulkUpdates[list], { input });
  for (const { id } of people) emitRoleChange(input.documentId, input.role, id);
}

/** Updates each list even if another one fails. Afterwards, the lists show what the server has actually changed. */
function* updateLists(input: slice.BulkPermissionChange, lists: BulkList[]) {
  const failures: unknown[] = [];
  for (const list of lists) {
    try {
      yield call(updateList, input, list);
    } catch (error) {
      failures.push(error);
    }
  }
  // Only the first failure is reported. If the members fail and the invited people succeed, the
  // user gets the error and no success toast, and the reload below still runs.
  if (failures.length > 0) handleError({ error: failures[0] });
  else ToastService.success({ msg: 'Permissions updated' });
  yield* reloadSharees(input.documentId);
}

function* bulkUpdateDocumentInvitedListSaga({
  payload: { input, withMembers },
}: ReturnType<typeof slice.bulkUpdateDocumentInvitedList>) {
  const { Member, Invited } = ShareOrgFilterTypes;
  yield* updateLists(input, withMembers ? [Member, Invited] : [Invited]);
}

export function* documentSharingSagas() {
  yield takeLatestInSession(slice.getShareesDocument, ({ payload }) => getShareesDocumentSaga(payload));
  yield takeLatestInSession(slice.getShareesDocumentOrg, ({ payload }) => getShareesDocumentOrgSaga(payload));
  yield takeLatestInSession(slice.getRequestAccessListData, ({ payload }) => getRequestAccessListSaga(payload));
  yield takeLatestInSession(slice.getNextSharees, ({ payload }) => getNextShareesSaga(payload));
  // Each of these actions can concern a different person, so a later one must not replace an
  // earlier one that is still running.
  yield takeEveryInSession(slice.updateUserPermission, withErrorMessage(updateUserPermissionSaga));
  yield takeEveryInSession(slice.deleteUserPermission, withErrorMessage(deleteUserPermissionSaga));
  const find = (action: ReturnType<typeof slice.findUserShare>) =>
    (action.payload.hideLoading ? findUserShareSaga : findUserShareCovered)(action);
  yield takeLatestInSession(slice.findUserShare, withErrorMessage(find));
  yield takeEveryInSession(slice.acceptRequestPermission, withErrorMessage(acceptRequestPermissionSaga));
  yield takeEveryInSession(slice.rejectRequestPermission, withErrorMessage(rejectRequestPermissionSaga));
  // There is no withErrorMessage here, because updateLists catches the failure of each list and
  // passes the first one to handleError.
  yield takeLatestInSession(
    slice.bulkUpdateDocumentInvitedList,
    withLoading(slice.setLoadingDocument, bulkUpdateDocumentInvitedListSaga),
  );
  yield takeLatestInSession(
    slice.bulkUpdateDocumentMemberList,
    withLoading(slice.setLoadingDocument, ({ payload }) => updateLists(payload.input, [ShareOrgFilterTypes.Member])),
  );
}
