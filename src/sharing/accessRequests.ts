/*
 * Answers requests for access to a document, one or several at a time. Both sagas are wrapped so
 * that the request's notification disappears before the server is asked and is loaded again on
 * failure. Accepting first gets the file out of a cloud drive, then sends the answer; rejecting
 * hides the requests while the answer is sent. Afterwards both look for requests that ended up
 * with the opposite answer, emit events for the rest and show the outcome.
 */
import { call, put } from 'redux-saga/effects';
import { storeForSharing } from '@/cloud/storeCloudDocument';
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { runMutationWithRetry } from '@/services/requests/runMutation';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getRequestAccessListState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { isShareScreenOpen } from '@/state/navigation/shareScreens';
import { NotificationFetchType, NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { getNotification, removeNotificationById, renewCounters } from '@/state/notification/notificationSlice';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { findAnsweredOtherwise, showOutcome, toRole } from './requestOutcome';
import { emitRejection, emitRoleChange } from './shareEvents';
import { hidePeople, markListsWithNewPeople } from './shareeLists';
import { cancelOlderLoads, getShareesDocumentOrgSaga, getShareesDocumentSaga, reloadSharees } from './shareesSaga';
import { selectSharedDocument } from './shareView';
import * as api from './sharingApi';

type RequestDecision = ReturnType<typeof slice.acceptRequestPermission>['payload'];

function trackDecision(
  eventName: typeof CRASH_LOG_EVENT.ACCEPT_PERMISSION | typeof CRASH_LOG_EVENT.REJECT_PERMISSION,
  payload: RequestDecision,
) {
  const isAccepted = eventName === CRASH_LOG_EVENT.ACCEPT_PERMISSION;
  const event = isAccepted ? TRACKING_EVENT.ACCEPT_DOCUMENT_PERMISSION : TRACKING_EVENT.REJECT_DOCUMENT_PERMISSION;
  Crashlog.trackEvents({ eventName, eventInfo: JSON.stringify(payload) });
  // Logs one event per requested role, so a payload without roles reaches only `Crashlog`.
  for (const role of payload.role ?? []) {
    TrackingEvent.logEvent(event, { TavixFileId: payload.documentId, Permission: role.toLowerCase() });
  }
}

/**
 * Removes the notification of an answered request at once. If answering fails, or returns false, the notifications are
 * reloaded.
 */
const withNotificationRemoved = (answer: (payload: RequestDecision) => Generator) =>
  function* answerInCentre({ payload }: { payload: RequestDecision }) {
    // May be missing when there is no notification to remove; both the removal and the reload are
    // then skipped.
    const { notificationId } = payload;
    const tab = NotificationTabFilterTypes.Request;
    function* restore() {
      if (!notificationId) return;
      yield put(getNotification({ cursor: '', fetchBehavior: NotificationFetchType.ReFetch, tab }));
      yield put(renewCounters());
    }
    if (notificationId) yield put(removeNotificationById({ notificationId, tab }));
    try {
      const isAnswered: unknown = yield call(answer, payload);
      // Compared with false exactly, because the reject saga returns nothing when it succeeds.
      if (isAnswered === false) yield* restore();
    } catch (error) {
      yield* restore();
      // Thrown on, so the caller still learns of the failure after the reload was requested.
      throw error;
    }
  };

/** Other users can't open files in the user's cloud drive, so uploads the file first. Returns false if that fails. */
function* storeForRequesters(documentId: string) {
  const shared = yield* selectSharedDocument(documentId);
  // An empty `_id` means that this document isn't the selected one, so its details are queried
  // instead.
  const document = shared._id ? shared : (yield* typedCall(queryGetDocumentDetail, documentId)).data?.document;
  // With no document found there is nothing to upload, and the answer goes ahead.
  return !document || (yield* typedCall(storeForSharing, document));
}

function* showNewSharees({ documentId, requesterIds, isMyOrg, isMyTeam }: RequestDecision) {
  const { _id, isPersonal } = yield* selectSharedDocument(documentId);
  // The user may have opened another document, whose people must not be replaced.
  if (!_id) return;
  if (isShareScreenOpen()) {
    // A personal document takes the plain list even if a workspace flag is set.
    const isShared = !isPersonal && (isMyOrg || isMyTeam);
    // Responses of earlier loads may not contain this change yet.
    yield put(cancelOlderLoads());
    // `call` waits for the load, so the lists are marked only after it has finished.
    yield call(isShared ? getShareesDocumentOrgSaga : getShareesDocumentSaga, { documentId });
  }
  yield* markListsWithNewPeople(({ id }) => requesterIds.includes(id));
}

export const acceptRequestPermissionSaga = withNotificationRemoved(function* accept(payload) {
  const { documentId, requesterIds, role = [] } = payload;
  // Comes before everything else: if the upload fails, nothing is tracked or sent and the
  // notification returns.
  if (!(yield* storeForRequesters(documentId))) return false;
  trackDecision(CRASH_LOG_EVENT.ACCEPT_PERMISSION, payload);
  yield* runMutationWithRetry(api.acceptRequestAccessDocumentApi, documentId, requesterIds);
  const rejected = yield* typedCall(findAnsweredOtherwise, documentId, requesterIds, role, true);
  // `role` runs parallel to `requesterIds`. For the ids x and y with x in `rejected`, only y is
  // announced, still with `role[1]`, since the index is that of the full list.
  for (const [index, id] of requesterIds.entries()) {
    if (!rejected.includes(id)) emitRoleChange(documentId, toRole(role[index]), id);
  }
  yield* showNewSharees(payload);
  showOutcome(true, rejected.length);
  return true;
});

export const rejectRequestPermissionSaga = withNotificationRemoved(function* reject(payload) {
  const { documentId, requesterIds, role = [] } = payload;
  // Read before `optimisticUpdate` runs, so that `hidePeople` gets the list that still contains
  // the requests.
  const { requestAccessList } = yield* typedSelect((state) => state.document);
  trackDecision(CRASH_LOG_EVENT.REJECT_PERMISSION, payload);
  yield* optimisticUpdate({
    item: `requests of ${requesterIds} for ${documentId}`,
    from: false,
    to: true,
    show: hidePeople(
      documentId,
      requestAccessList,
      ({ _id }) => requesterIds.includes(_id),
      getRequestAccessListState,
      slice.setRequestAccessList,
    ),
    mutate: () => runMutationWithRetry(api.rejectRequestAccessDocumentApi, documentId, requesterIds),
  });
  const accepted = yield* typedCall(findAnsweredOtherwise, documentId, requesterIds, role, false);
  for (const id of requesterIds) if (!accepted.includes(id)) emitRejection(documentId, id);
  // People accepted elsewhere now belong in the list of sharees, which therefore has to be loaded
  // again.
  if (accepted.length > 0) yield* reloadSharees(documentId);
  showOutcome(false, accepted.length);
});
