import { type Action, createAction } from '@reduxjs/toolkit';
import { all, call, put, race, take } from 'redux-saga/effects';
import { leaveForNotFound } from '@/documents/documentDetailSaga';
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { handleError } from '@/services/handleError';
import { ask } from '@/services/requests/ask';
import { optimistically, showUnderWay } from '@/services/requests/optimistically';
import { covered, told, whileOn } from '@/services/requests/workers';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { eachInSession, latestInSession } from '@/state/authentication/latestInSession';
import {
  getDocumentDetailState,
  getPeopleInvitedListState,
  getRequestAccessListState,
} from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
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
import { tellNewRole, trackShared } from './shareEvents';
import { isShareScreenOpen, SHARE_SCREENS } from './shareScreens';
import { readShareView } from './shareView';
import * as api from './sharingApi';
import { asMember, asPerson, personRules } from './sharingRules';
import { ShareOrgFilterTypes } from './sharingVocabulary';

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

/** Stores into the open document, unless another one was opened meanwhile. */
function* storeFor(documentId: string, change: Action) {
  const { _id } = yield* typedSelect(getDocumentDetailState);
  if (_id === documentId) yield put(change);
}

const endOlderLoads = createAction('document/endOlderLoads');

const LOADS = [slice.getShareesDocument.type, slice.getShareesDocumentOrg.type, endOlderLoads.type];

/** Loads people for the share screen that shows, until it is left or loads those of another document. */
const forShareScreen = (load: (documentId: string) => Generator) =>
  covered(
    slice.setLoadingDocument,
    whileOn(SHARE_SCREENS, function* loadUntilNext(documentId: string) {
      yield race([call(load, documentId), take(LOADS)]);
    }),
  );

/**
 * The document that a share screen is about. One that is open in the viewer keeps its marks and addresses, and takes over
 * only what sharing changes.
 */
function* updateOpenDocument(documentId: string) {
  const { data } = yield* typedCall(queryGetDocumentDetail, documentId);
  const { _id: openId } = yield* typedSelect(getDocumentDetailState);
  if (!data?.document) return;
  const { _id, roleOfDocument, shareSetting } = data.document;
  const isOpen = openId === documentId;
  yield put(
    isOpen ? slice.updateDocumentDetail({ _id, roleOfDocument, shareSetting }) : slice.setDocumentDetail(data.document),
  );
}

const loadSharees = (ask: (documentId: string) => Promise<api.ShareesAnswer>) =>
  forShareScreen(function* loadPeople(documentId) {
    try {
      const [sharees]: [api.ShareesAnswer] = yield all([call(ask, documentId), call(updateOpenDocument, documentId)]);
      // The question for invited people alone says nothing of members, which may show already.
      if (sharees.internalMemberPayload) {
        yield put(slice.setShareesDocument(sharees.internalMemberPayload.members ?? []));
      }
      yield put(slice.setPeopleInvitedList(sharees.internalShareList?.sharees ?? []));
      yield put(slice.setRequestAccessList(sharees.requestAccessList?.requesters ?? []));
      yield* showUnderWay();
    } catch (error) {
      const { code } = extractError(error);
      if (code === ERROR_CODE.BAD_REQUEST) leaveForNotFound();
      else if (code === ERROR_CODE.FORBIDDEN_RESOURCE) tellClosedDocument();
      else handleError({ error, image });
    }
  });

/** Who a document is shared with. */
export const getShareesDocumentSaga = loadSharees(api.queryGetShareesDocument);

/** The same with the members of the document's Zurava or team. */
export const getShareesDocumentOrgSaga = loadSharees(api.queryGetShareesOrgDocument);

const getRequestAccessListSaga = forShareScreen(function* getRequestAccessList(documentId) {
  try {
    const { data } = yield* typedCall(api.queryRequestAccessListData, documentId);
    yield put(slice.setRequestAccessList(data?.getRequestAccessDocsList?.requesters ?? []));
    yield* showUnderWay();
  } catch (error) {
    const isClosed = extractError(error).code === ERROR_CODE.FORBIDDEN_RESOURCE;
    handleError({ error, displayAlert: !isClosed });
  }
});

/** Shows what the service holds after a change, if the document's share screen is still there to show it. */
function* reloadSharees(documentId: string) {
  const { _id, isPersonal } = yield* typedSelect(getDocumentDetailState);
  if (_id !== documentId || !isShareScreenOpen()) return;
  yield put(isPersonal ? slice.getShareesDocument({ documentId }) : slice.getShareesDocumentOrg({ documentId }));
}

/** Somebody whom a colleague has removed meanwhile leaves the list here too. */
function* changePerson<Value>(documentId: string, change: Parameters<typeof optimistically<Value, unknown>>[0]) {
  try {
    yield* optimistically(change);
  } catch (error) {
    if (extractError(error).code === ERROR_CODE.NOT_FOUND) yield* reloadSharees(documentId);
    throw error;
  }
}

/** Shows a list without some people, or brings them back to their places, whatever else has changed meanwhile. */
const withoutPeople = (
  documentId: string,
  people: Sharee[],
  isRemoved: (person: Sharee) => boolean,
  readList: (state: RootState) => Sharee[],
  storeList: (list: Sharee[]) => Action,
) =>
  function* showRemoval(areRemoved: boolean) {
    const list = (yield* typedSelect(readList)).filter((person) => !(areRemoved && isRemoved(person)));
    for (const [place, person] of areRemoved ? [] : people.entries()) {
      const isMissing = isRemoved(person) && !list.some(({ _id }) => _id === person._id);
      if (isMissing) list.splice(place, 0, person);
    }
    yield* storeFor(documentId, storeList(list));
  };

function* updateUserPermissionSaga({ payload }: ReturnType<typeof slice.updateUserPermission>) {
  const { documentId, email, role, currentRole = '', userId, isMemberList } = payload;
  yield* changePerson(documentId, {
    item: `role of ${email} in ${documentId}`,
    from: currentRole,
    to: role,
    show: (shown) => storeFor(documentId, slice.updateUserPermissionStart({ email, role: shown, isMemberList })),
    ask: () => ask(api.updateUserPermissionApi, { documentId, role, email }),
  });
  tellNewRole(documentId, role, userId);
  ToastService.success({ msg: 'Permission updated' });
  yield* reloadSharees(documentId);
  const { isPersonal } = yield* typedSelect(getDocumentDetailState);
  if (isPersonal) yield* trackShared(userId ?? '', role);
}

function* deleteUserPermissionSaga({ payload }: ReturnType<typeof slice.deleteUserPermission>) {
  const { documentId, email, userId } = payload;
  const { peopleInvitedList, documentDetail } = yield* typedSelect((state) => state.document);
  yield* changePerson(documentId, {
    item: `access of ${email} to ${documentId}`,
    from: false,
    to: true,
    show: withoutPeople(
      documentId,
      peopleInvitedList,
      (person) => person.email === email,
      getPeopleInvitedListState,
      slice.setPeopleInvitedList,
    ),
    ask: () => ask(api.deleteUserPermissionApi, { documentId, email }),
  });
  const linkType = documentDetail.shareSetting?.linkType ?? '';
  socket.emit(SocketEvent.SHARE_PERMISSION, { type: 'DELETE', documentId, linkType, id: userId });
  ToastService.success({ msg: 'Update successfully' });
  yield* reloadSharees(documentId);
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
  const { _id, isPersonal } = yield* typedSelect(getDocumentDetailState);
  // Its people would stand in for those of the document whose screen has been opened meanwhile.
  if (_id !== documentId) return;
  if (isShareScreenOpen()) {
    const isShared = !isPersonal && (isMyOrg || isMyTeam);
    // Their lists may not know of this answer yet.
    yield put(endOlderLoads());
    yield call(isShared ? getShareesDocumentOrgSaga : getShareesDocumentSaga, documentId);
  }
  const { peopleInvitedList, shareesDocument } = yield* typedSelect((state) => state.document);
  if (peopleInvitedList.some(({ _id }) => requesterIds.includes(_id))) yield put(setIsNotifyInvitedList(true));
  if (shareesDocument.some(({ userId }) => requesterIds.includes(userId))) yield put(setIsNotifyMemberList(true));
}

function* acceptRequestPermissionSaga({ payload }: ReturnType<typeof slice.acceptRequestPermission>) {
  const { documentId, requesterIds, role = [], notificationId } = payload;
  recordAnswer(CRASH_LOG_EVENT.ACCEPT_PERMISSION, payload);
  if (notificationId) yield put(removeRequestNotification(notificationId));
  yield* ask(api.acceptRequestAccessDocumentApi, documentId, requesterIds);
  for (const [place, id] of requesterIds.entries()) tellNewRole(documentId, role[place] ?? '', id);
  yield* showNewSharees(payload);
  ToastService.success({ msg: 'Request has been accepted' });
}

function* rejectRequestPermissionSaga({ payload }: ReturnType<typeof slice.rejectRequestPermission>) {
  const { documentId, requesterIds, notificationId } = payload;
  const { requestAccessList } = yield* typedSelect((state) => state.document);
  recordAnswer(CRASH_LOG_EVENT.REJECT_PERMISSION, payload);
  if (notificationId) yield put(removeRequestNotification(notificationId));
  yield* optimistically({
    item: `requests of ${requesterIds} for ${documentId}`,
    from: false,
    to: true,
    show: withoutPeople(
      documentId,
      requestAccessList,
      ({ _id }) => requesterIds.includes(_id),
      getRequestAccessListState,
      slice.setRequestAccessList,
    ),
    ask: () => ask(api.rejectRequestAccessDocumentApi, documentId, requesterIds),
  });
  ToastService.success({ msg: 'Request has been rejected' });
}

type BulkList = Exclude<ShareOrgFilterTypes, 'request'>;

const bulkUpdates: Record<
  BulkList,
  (change: { input: slice.BulkPermissionChange }) => Promise<{ data?: object | null }>
> = {
  member: api.bulkUpdateDocumentMemberListApi,
  invited: api.bulkUpdateDocumentInvitedListApi,
};

/** Administrators keep their role, and sharers leave each other alone. */
function* peopleToChange(list: BulkList, { documentId, role }: slice.BulkPermissionChange) {
  const state = yield* typedSelect((all) => all);
  const view = readShareView(state, documentId);
  const { shareesDocument, peopleInvitedList } = state.document;
  const people = list === ShareOrgFilterTypes.Member ? shareesDocument.map(asMember) : peopleInvitedList.map(asPerson);
  return people.filter(
    (person) =>
      person.id !== view.userId &&
      person.role !== role.toLowerCase() &&
      personRules(view, person, list).canEditPermission,
  );
}

/** Changes whole lists. What shows afterwards is what the service has done of it, also when one list was refused. */
function* updateLists(input: slice.BulkPermissionChange, lists: BulkList[]) {
  try {
    for (const list of lists) {
      const people = yield* peopleToChange(list, input);
      yield* ask(bulkUpdates[list], { input });
      for (const { id } of people) tellNewRole(input.documentId, input.role, id);
    }
    ToastService.success({ msg: 'Permissions updated' });
  } catch (error) {
    handleError({ error });
  }
  yield* reloadSharees(input.documentId);
}

function* bulkUpdateDocumentInvitedListSaga({
  payload: { input, withMembers },
}: ReturnType<typeof slice.bulkUpdateDocumentInvitedList>) {
  const { Member, Invited } = ShareOrgFilterTypes;
  yield* updateLists(input, withMembers ? [Member, Invited] : [Invited]);
}

export function* documentSharingSagas() {
  yield latestInSession(slice.getShareesDocument, ({ payload }) => getShareesDocumentSaga(payload.documentId));
  yield latestInSession(slice.getShareesDocumentOrg, ({ payload }) => getShareesDocumentOrgSaga(payload.documentId));
  yield latestInSession(slice.getRequestAccessListData, ({ payload }) => getRequestAccessListSaga(payload.documentId));
  yield eachInSession(slice.updateUserPermission, told(updateUserPermissionSaga));
  yield eachInSession(slice.deleteUserPermission, told(deleteUserPermissionSaga));
  yield latestInSession(slice.findUserShare, findUserShareSaga);
  yield eachInSession(slice.acceptRequestPermission, told(acceptRequestPermissionSaga));
  yield eachInSession(slice.rejectRequestPermission, told(rejectRequestPermissionSaga));
  yield latestInSession(
    slice.bulkUpdateDocumentInvitedList,
    covered(slice.setLoadingDocument, bulkUpdateDocumentInvitedListSaga),
  );
  yield latestInSession(
    slice.bulkUpdateDocumentMemberList,
    covered(slice.setLoadingDocument, ({ payload }) => updateLists(payload.input, [ShareOrgFilterTypes.Member])),
  );
}
