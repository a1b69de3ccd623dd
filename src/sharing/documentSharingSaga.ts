import type { Action } from '@reduxjs/toolkit';
import { all, call, put } from 'redux-saga/effects';
import { leaveForNotFound } from '@/documents/documentDetailSaga';
import { getAndUpdateDocumentDetailSaga } from '@/documents/documentListSaga';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { handleError } from '@/services/handleError';
import { isDone, tellRefusal } from '@/services/requests/refusal';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { latestInSession, latestOfEachInSession } from '@/state/authentication/latestInSession';
import { DocumentLinkType, roleText } from '@/state/document/documentEnums';
import {
  getDocumentDetailState,
  getPeopleInvitedListState,
  getRequestAccessListState,
} from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import {
  removeNotificationById,
  setIsNotifyInvitedList,
  setIsNotifyMemberList,
} from '@/state/notification/notificationSlice';
import type { Sharee } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { ImageAssets } from '@/ui/images/imageAssets';
import * as api from './sharingApi';

const image = ImageAssets.TOAST_WARNING;

function tellClosedDocument() {
  NavigationService.goBack();
  AlertService.show({
    image: ImageAssets.OPS,
    title: "Oops! This document isn't available at the moment",
    content: 'You do not have permission to access this file.',
    labelButtonNo: 'Ok',
  });
}

/** Who a personal document is shared with. */
export function* getShareesDocumentSaga(documentId: string) {
  yield put(slice.setLoadingDocument(true));
  try {
    const [sharees]: [Awaited<ReturnType<typeof api.queryGetShareesDocument>>] = yield all([
      call(api.queryGetShareesDocument, documentId),
      call(getAndUpdateDocumentDetailSaga, documentId),
    ]);
    const invited = sharees.internalShareList?.sharees;
    const requesters = sharees.requestAccessList?.requesters;
    if (invited) yield put(slice.setPeopleInvitedList(invited));
    if (requesters) yield put(slice.setRequestAccessList(requesters));
  } catch (error) {
    const { code } = extractError(error);
    if (code === ERROR_CODE.BAD_REQUEST) leaveForNotFound();
    else if (code === ERROR_CODE.FORBIDDEN_RESOURCE) tellClosedDocument();
    else handleError({ error, image });
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

/** Who has access to a document of a Zurava or team. */
export function* getShareesDocumentOrgSaga(documentId: string) {
  yield put(slice.setLoadingDocument(true));
  try {
    const sharees = yield* typedCall(api.queryGetShareesOrgDocument, documentId);
    yield put(slice.setShareesDocument(sharees.internalMemberPayload?.members ?? []));
    yield put(slice.setPeopleInvitedList(sharees.internalShareList?.sharees ?? []));
    yield put(slice.setRequestAccessList(sharees.requestAccessList?.requesters ?? []));
  } catch (error) {
    handleError({ error, image });
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

function* getRequestAccessListDataSaga({ payload }: ReturnType<typeof slice.getRequestAccessListData>) {
  yield put(slice.setLoadingDocument(true));
  try {
    const { data } = yield* typedCall(api.queryRequestAccessListData, payload.documentId);
    yield put(slice.setRequestAccessList(data?.getRequestAccessDocsList?.requesters ?? []));
  } catch (error) {
    const isClosed = extractError(error).code === ERROR_CODE.FORBIDDEN_RESOURCE;
    handleError({ error, displayAlert: !isClosed });
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

function* reloadSharees() {
  const { _id, isPersonal } = yield* typedSelect(getDocumentDetailState);
  if (!_id) return;
  yield put(
    isPersonal ? slice.getShareesDocument({ documentId: _id }) : slice.getShareesDocumentOrg({ documentId: _id }),
  );
}

/** Undoes a removal: those who were taken out return to their places, whatever else has changed meanwhile. */
function* bringBack(
  earlier: Sharee[],
  isRemoved: (person: Sharee) => boolean,
  readList: (state: RootState) => Sharee[],
  store: (list: Sharee[]) => Action,
) {
  const list = [...(yield* typedSelect(readList))];
  for (const [place, person] of earlier.entries()) {
    const isMissing = isRemoved(person) && !list.some(({ _id }) => _id === person._id);
    if (isMissing) list.splice(place, 0, person);
  }
  yield put(store(list));
}

type PermissionChange = ReturnType<typeof slice.updateUserPermission>['payload'];

function* trackChangedRole({ role, userId }: PermissionChange) {
  const { _id, isPersonal, shareSetting } = yield* typedSelect(getDocumentDetailState);
  if (!isPersonal) return;
  TrackingEvent.logEvent(TRACKING_EVENT.USER_SHARED_DOCUMENT, {
    shareTo: userId ?? '',
    permission: roleText[role.toUpperCase()]?.toLowerCase() ?? '',
    TavixFileId: _id ?? '',
    whoCanOpen: shareSetting?.linkType === DocumentLinkType.Anyone ? 'anyoneWithLink' : 'invited',
  });
}

function* updateUserPermissionSaga({ payload }: ReturnType<typeof slice.updateUserPermission>) {
  const { documentId, email, role, currentRole = '', userId, isMemberList } = payload;
  const undo = slice.updateUserPermissionStart({ email, role: currentRole, isMemberList });
  yield put(slice.updateUserPermissionStart({ email, role, isMemberList }));
  try {
    const { data } = yield* typedCall(api.updateUserPermissionApi, { documentId, role, email });
    if (!isDone(data?.updateDocumentPermission)) {
      tellRefusal();
      yield put(undo);
      return;
    }
    const change = { type: 'UPDATE', documentId, role: role.toUpperCase(), id: userId };
    socket.emit(SocketEvent.SHARE_PERMISSION, change);
    ToastService.success({ msg: 'Permission updated' });
    yield* reloadSharees();
    yield* trackChangedRole(payload);
  } catch (error) {
    yield put(undo);
    handleError({ error });
  }
}

function* deleteUserPermissionSaga({ payload }: ReturnType<typeof slice.deleteUserPermission>) {
  const { documentId, email, userId } = payload;
  const { peopleInvitedList, documentDetail } = yield* typedSelect((state) => state.document);
  const undo = () =>
    bringBack(
      peopleInvitedList,
      (person) => person.email === email,
      getPeopleInvitedListState,
      slice.setPeopleInvitedList,
    );
  yield put(slice.deleteUserPermissionStart({ email }));
  try {
    const { data } = yield* typedCall(api.deleteUserPermissionApi, { documentId, email });
    if (!isDone(data?.removeDocumentPermission)) {
      yield* undo();
      tellRefusal();
      return;
    }
    const linkType = documentDetail.shareSetting?.linkType ?? '';
    socket.emit(SocketEvent.SHARE_PERMISSION, { type: 'DELETE', documentId, linkType, id: userId });
    ToastService.success({ msg: 'Update successfully' });
    yield* reloadSharees();
  } catch (error) {
    yield* undo();
    handleError({ error });
  }
}

function* findUserShareSaga({ payload }: ReturnType<typeof slice.findUserShare>) {
  const { searchKey, documentId, targetType = 'DOCUMENT', hideLoading } = payload;
  if (!hideLoading) yield put(slice.setLoadingFindShareUser(true));
  try {
    const colleagues = yield* typedSelect((state) => state.organization.usersSameDomain);
    const { findUser } = yield* typedCall(api.queryFindUser, {
      excludeUserIds: colleagues.map(({ _id }) => _id),
      searchKey,
      targetId: documentId,
      targetType,
    });
    const userFound = (findUser ?? []).map((person) => ({ ...person, _id: person._id || person.email }));
    yield put(slice.setListUserFound({ userFound }));
  } catch (error) {
    handleError({ error });
  } finally {
    yield put(slice.setLoadingFindShareUser(false));
  }
}

type RequestAnswer = ReturnType<typeof slice.acceptRequestPermission>['payload'];

function recordAnswer(
  eventName: typeof CRASH_LOG_EVENT.ACCEPT_PERMISSION | typeof CRASH_LOG_EVENT.REJECT_PERMISSION,
  payload: RequestAnswer,
) {
  const isAccepted = eventName === CRASH_LOG_EVENT.ACCEPT_PERMISSION;
  const event = isAccepted ? TRACKING_EVENT.ACCEPT_DOCUMENT_PERMISSION : TRACKING_EVENT.REJECT_DOCUMENT_PERMISSION;
  Crashlog.trackEvents({ eventName, eventInfo: JSON.stringify(payload) });
  for (const role of payload.role ?? []) {
    TrackingEvent.logEvent(event, { TavixFileId: payload.documentId, Permission: role.toLowerCase() });
  }
}

const removeRequestNotification = (notificationId: string) =>
  removeNotificationById({ notificationId, tab: NotificationTabFilterTypes.Request });

function* showNewSharees({ documentId, requesterIds, isMyOrg, isMyTeam }: RequestAnswer) {
  const isShareScreen =
    NavigationService.checkMatchScreen(RouteName.SHARE_DOCUMENT) ||
    NavigationService.checkMatchScreen(RouteName.SHARE_DOCUMENT_ORG);
  if (isShareScreen) {
    const { isPersonal } = yield* typedSelect(getDocumentDetailState);
    const isShared = !isPersonal && (isMyOrg || isMyTeam);
    yield call(isShared ? getShareesDocumentOrgSaga : getShareesDocumentSaga, documentId);
  }
  const { peopleInvitedList, shareesDocument } = yield* typedSelect((state) => state.document);
  if (peopleInvitedList.some(({ _id }) => requesterIds.includes(_id))) yield put(setIsNotifyInvitedList(true));
  if (shareesDocument.some(({ userId }) => requesterIds.includes(userId))) yield put(setIsNotifyMemberList(true));
}

function* acceptRequestPermissionSaga({ payload }: ReturnType<typeof slice.acceptRequestPermission>) {
  const { documentId, requesterIds, notificationId } = payload;
  recordAnswer(CRASH_LOG_EVENT.ACCEPT_PERMISSION, payload);
  if (notificationId) yield put(removeRequestNotification(notificationId));
  try {
    const answer = yield* typedCall(api.acceptRequestAccessDocumentApi, documentId, requesterIds);
    if (!isDone(answer.acceptRequestAccessDocument)) {
      tellRefusal();
      return;
    }
    yield* showNewSharees(payload);
    ToastService.success({ msg: 'Request has been accepted' });
  } catch (error) {
    handleError({ error });
  }
}

function* rejectRequestPermissionSaga({ payload }: ReturnType<typeof slice.rejectRequestPermission>) {
  const { documentId, requesterIds, notificationId } = payload;
  const { requestAccessList } = yield* typedSelect((state) => state.document);
  const isRejected = ({ _id }: Sharee) => requesterIds.includes(_id);
  const undo = () => bringBack(requestAccessList, isRejected, getRequestAccessListState, slice.setRequestAccessList);
  recordAnswer(CRASH_LOG_EVENT.REJECT_PERMISSION, payload);
  if (notificationId) yield put(removeRequestNotification(notificationId));
  else yield put(slice.setRequestAccessList(requestAccessList.filter((person) => !isRejected(person))));
  try {
    const answer = yield* typedCall(api.rejectRequestAccessDocumentApi, documentId, requesterIds);
    if (!isDone(answer.rejectRequestAccessDocument)) {
      yield* undo();
      tellRefusal();
      return;
    }
    ToastService.success({ msg: 'Request has been rejected' });
  } catch (error) {
    yield* undo();
    handleError({ error });
  }
}

function* bulkUpdateDocumentInvitedListSaga({
  payload: { input },
}: ReturnType<typeof slice.bulkUpdateDocumentInvitedList>) {
  yield put(slice.setLoadingDocument(true));
  try {
    const { data } = yield* typedCall(api.bulkUpdateDocumentInvitedListApi, { input });
    if (!isDone(data?.bulkUpdateDocumentInvitedList)) return;
    ToastService.success({ msg: 'Permissions updated' });
    const { isPersonal } = yield* typedSelect(getDocumentDetailState);
    yield call(isPersonal ? getShareesDocumentSaga : getShareesDocumentOrgSaga, input.documentId);
  } catch (error) {
    handleError({ error });
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

function* bulkUpdateDocumentMemberListSaga({
  payload: { input, disableToast },
}: ReturnType<typeof slice.bulkUpdateDocumentMemberList>) {
  yield put(slice.setLoadingDocument(true));
  try {
    const { data } = yield* typedCall(api.bulkUpdateDocumentMemberListApi, { input });
    // Sent together with the invited people's change, this one leaves telling and reloading to that.
    if (!isDone(data?.bulkUpdateDocumentMemberList) || disableToast) return;
    ToastService.success({ msg: 'Permissions updated' });
    yield call(getShareesDocumentOrgSaga, input.documentId);
  } catch (error) {
    handleError({ error });
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

export function* documentSharingSagas() {
  yield latestInSession(slice.getShareesDocument, ({ payload }) => getShareesDocumentSaga(payload.documentId));
  yield latestInSession(slice.getShareesDocumentOrg, ({ payload }) => getShareesDocumentOrgSaga(payload.documentId));
  yield latestInSession(slice.getRequestAccessListData, getRequestAccessListDataSaga);
  yield latestOfEachInSession(slice.updateUserPermission, ({ payload }) => payload.email, updateUserPermissionSaga);
  yield latestOfEachInSession(slice.deleteUserPermission, ({ payload }) => payload.email, deleteUserPermissionSaga);
  yield latestInSession(slice.findUserShare, findUserShareSaga);
  yield latestInSession(slice.acceptRequestPermission, acceptRequestPermissionSaga);
  const requesters = ({ payload }: ReturnType<typeof slice.rejectRequestPermission>) => payload.requesterIds.join();
  yield latestOfEachInSession(slice.rejectRequestPermission, requesters, rejectRequestPermissionSaga);
  yield latestInSession(slice.bulkUpdateDocumentInvitedList, bulkUpdateDocumentInvitedListSaga);
  yield latestInSession(slice.bulkUpdateDocumentMemberList, bulkUpdateDocumentMemberListSaga);
}
